// Shows the steps of a campaign one at a time, each in a frame of its own, and carries words between them and the game.
// Messages leave one by one: the game asks for the next when it has read one.
const messages = [];
let isBusy = false;

function askForNextMessage() {
  const message = messages.shift();
  isBusy = Boolean(message);
  if (message) location.href = 'app://campaign?' + new URLSearchParams(message).toString().replaceAll('+', '%20');
}
function send(message) {
  messages.push(message);
  if (!isBusy) askForNextMessage();
}
function mobileEval(code, zoneId) {
  let status = 'OK', message = '';
  try { code(); } catch (error) { status = 'ERROR'; message = String(error); }
  send({type: 'eval', status, message, zoneId});
}

const carousel = {
  frames: new Map(),  // by the numbers of the steps
  clean() {
    for (const frame of this.frames.values()) frame.remove();
    this.frames.clear();
  },
  show(id) {
    if (!this.frames.has(id)) throw new Error('there is no step ' + id);
    for (const [other, frame] of this.frames) frame.className = other === id ? 'shown' : '';
  },
  message(id, isPackUpdate, data) {
    if (isPackUpdate) this.frames.get(id).contentWindow.postMessage(data, location.origin);
  },
};

function mobileCarouselBuild(steps) {
  const bytes = Uint8Array.from(atob(steps), letter => letter.charCodeAt(0));
  for (const {id, url} of JSON.parse(new TextDecoder().decode(bytes))) {
    const frame = document.createElement('iframe');
    frame.src = url;
    document.body.append(frame);
    carousel.frames.set(id, frame);
  }
}

addEventListener('message', ({source, data}) => {
  for (const [id, frame] of carousel.frames)
    if (frame.contentWindow === source)
      send({type: 'action', idActionDecision: id, response: JSON.stringify(data)});
});
addEventListener('load', () => send({type: 'loadFinished'}));
