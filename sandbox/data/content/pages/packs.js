// What the local shop sells for money: a card for each pack, whose button sends the form with the pack's number. What the
// player with the token has already is left out.
function listPacks(form, {hidden = {}, currency} = {}) {
  for (const [name, value] of Object.entries(hidden)) {
    const field = document.createElement('input');
    Object.assign(field, {type: 'hidden', name, value});
    form.append(field);
  }
  const add = pack => {
    const card = document.createElement('section'), title = document.createElement('h2'), buy = document.createElement('button');
    title.textContent = pack.title;
    buy.textContent = pack.price;
    Object.assign(buy, {name: 'pack', value: pack.id});
    card.append(title, buy);
    form.append(card);
  };
  const headers = hidden.token ? {Authorization: 'Bearer ' + hidden.token} : {};
  fetch('/sandbox/webstore/packs?lang=' + language, {headers}).then(answer => answer.json())
      .then(({packs}) => packs.filter(pack => currency === undefined || pack.currency === currency).forEach(add));
}
