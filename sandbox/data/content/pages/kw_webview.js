// How a page talks with the game that shows it:
//   KwWebview.on('balance', data => show(data.coins));
//   KwWebview.send('buy', {item: 7});
// Messages leave one by one: the game asks for the next when it has read one.
window.KwWebview = (() => {
  const queue = [], handlers = {};
  let isBusy = false;

  function next() {
    const message = queue.shift();
    isBusy = Boolean(message);
    if (!message) return;
    location.href = 'app://event?event=' + encodeURIComponent(message.event) +
        '&data=' + encodeURIComponent(JSON.stringify(message.data));
  }
  function send(event, data = {}) {
    queue.push({event, data});
    if (!isBusy) next();
  }
  return {
    send,
    on(event, handler) { handlers[event] = handler; },
    nextMessageOnQueue: next,
    receive(event, data) { if (handlers[event]) handlers[event](data); },
    eval(code, zoneId) {
      let status = 'OK', message = '';
      try { code(); } catch (error) { status = 'ERROR'; message = String(error); }
      send('eval', {status, message, zoneId});
    },
  };
})();
addEventListener('load', () => KwWebview.send('loadFinished'));
