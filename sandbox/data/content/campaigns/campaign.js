// What all pages of campaigns have in common. `campaign` is what the backend knows of the player.
const Accept = 0, Reject = 1, Leave = 3;
const Decision = 0, PackUpdateRequest = 1, LoadFrame = 3;

/// 1rem is a hundred of the units that the game's own screens are drawn in, so that both have the same size.
function fit() {
  const [short, long] = [innerWidth, innerHeight].sort((a, b) => a - b);
  document.documentElement.style.fontSize = Math.min(short / 7.2, long / 12.8) + 'px';
}
fit();
addEventListener('resize', fit);

function say(type, data = {}) { parent.postMessage({type, data}, location.origin); }
/// Once: the next step comes, or the game goes on.
function answer(decision, data = {}) {
  say(Decision, {decision, ...data});
  for (const button of document.querySelectorAll('button')) button.disabled = true;
}
/// Puts a value into all places with this name.
function fill(name, value) {
  const text = typeof value === 'number' ? value.toLocaleString(language === 'ar' ? 'en' : language, {useGrouping: 'always'}) : value;
  for (const place of document.querySelectorAll(`[data-fill=${name}]`)) place.textContent = text;
}

/// The button `buy` sells this pack. The store of the device has the last word about the price.
function sell(pack) {
  const button = document.getElementById('buy');
  function showPrice(price) {
    button.disabled = price === 'StorePack.NoSKUPrize';
    button.textContent = button.disabled ? inLanguage('Not for sale') : price;
  }
  showPrice(pack.formatPrice);
  button.onclick = () => answer(Accept, {pack_data: {pack}});
  addEventListener('message', ({data}) => showPrice(data.pack_data.pack.formatPrice));
  addEventListener('load', () => say(PackUpdateRequest, {pack_data: {pack}}));
}

addEventListener('load', () => {
  for (const button of document.querySelectorAll('[data-answer]'))
    button.addEventListener('click', () => answer(Number(button.dataset.answer)));
  say(LoadFrame);
});
