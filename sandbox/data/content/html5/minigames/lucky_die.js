// Guess what a die will show. The server throws it, and takes and gives the coins.
const query = new URLSearchParams(location.search);
const pips = [[4], [0, 8], [0, 4, 8], [0, 2, 6, 8], [0, 2, 4, 6, 8], [0, 2, 3, 5, 6, 8]];
const part = id => document.getElementById(id);
const tell = (type, value = '') => { location.href = `app://minigame?type=${type}&value=${value}`; };
let token = '', choice = 5, bet = 50;

function fit() {
  const [short, long] = [innerWidth, innerHeight].sort((a, b) => a - b);
  document.documentElement.style.fontSize = Math.min(short / 7.2, long / 12.8) + 'px';
}
fit();
addEventListener('resize', fit);

function showSide(side) {
  part('die').dataset.side = side;
  [...part('die').children].forEach((pip, place) => pip.classList.toggle('on', pips[side - 1].includes(place)));
}

/// A row of numbers, of which one is chosen.
function offer(row, numbers, chosen, choose) {
  for (const number of numbers) {
    const button = document.createElement('button');
    button.textContent = number;
    button.classList.toggle('chosen', number === chosen);
    button.onclick = () => {
      for (const other of row.children) other.classList.toggle('chosen', other === button);
      choose(number);
    };
    row.append(button);
  }
}

async function play() {
  part('throw').disabled = true;
  part('die').classList.add('rolls');
  const path = `/web/game/minigame/${query.get('gameName')}/${query.get('environment')}/lucky_die/play`;
  const least = new Promise(done => setTimeout(done, 600));
  let text = 'That didn’t work. You have lost nothing.', hasWon = false;
  try {
    const answer = await fetch(`${path}?bet=${bet}&choice=${choice}`,
                               {method: 'POST', headers: {Authorization: 'Bearer ' + token}});
    if (answer.status === 402) return tell('noCurrency', 'coins');
    if (answer.ok) {
      const {result, prizeAmount} = await answer.json();
      await least;
      hasWon = prizeAmount > 0;
      text = hasWon ? inLanguage('You have won {0}!').replace('{0}', prizeAmount) : 'Not this time.';
      showSide(result);
    }
  } catch {}
  part('told').textContent = inLanguage(text);
  part('told').classList.toggle('won', hasWon);
  part('die').classList.remove('rolls');
  part('throw').disabled = false;
}

showSide(choice);
offer(part('choices'), [1, 2, 3, 4, 5, 6], choice, number => { choice = number; });
offer(part('bets'), [50, 100, 500], bet, number => { bet = number; });
part('throw').onclick = play;
part('leave').onclick = () => tell('close');
KwWebview.on('token', data => {
  token = data.token;
  part('throw').disabled = false;
});
