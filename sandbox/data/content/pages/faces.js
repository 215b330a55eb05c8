// The faces that a player has: a card for each, whose button puts it on.
async function listFaces(place, token) {
  const ask = (path, method = 'GET') => fetch('/web/inventoryItems/' + path, {
    method, headers: {Authorization: 'Bearer ' + token, 'Accept-Language': language},
  });
  const show = async () => {
    const entries = await (await ask('equipmentType?equipmentTypes=avatar')).json();
    const cards = entries.map(({id, item, beingUsed}) => {
      const card = document.createElement('section'), picture = new Image(88, 88), wear = document.createElement('button');
      picture.src = '/content/' + item.storeGraphic.path + '.svg';
      picture.alt = item.translated.shortDescription;
      wear.textContent = inLanguage(beingUsed ? 'In use' : 'Use');
      wear.disabled = beingUsed;
      wear.onclick = () => ask('inventory/' + id + '/equip', 'POST').then(show);
      card.append(picture, wear);
      return card;
    });
    place.replaceChildren(place.firstElementChild, ...cards);
    place.hidden = false;
  };
  await show();
}
