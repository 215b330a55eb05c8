// Shows the texts of the language that the address names: "help.html?lang=es".
const wanted = new URLSearchParams(location.search).get('lang');
document.documentElement.dataset.lang = ['en', 'es', 'ar'].includes(wanted) ? wanted : 'en';
