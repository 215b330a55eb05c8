// The pages' texts in all languages. Pages have them in English, in elements with `data-text`, and load this script below.
const languages = ['es', 'ar', 'de', 'fr', 'nl', 'pl', 'pt', 'it'];
const texts = {
  'The web shop': [
    'La tienda web', 'متجر الويب', 'Der Webshop', 'La boutique web', 'De webwinkel', 'Sklep internetowy',
    'A loja na web', 'Il negozio web',
  ],
  'Avatars': ['Avatares', 'الصور الرمزية', 'Avatare', 'Avatars', 'Avatars', 'Awatary', 'Avatares', 'Avatar'],
  'Use': ['Usar', 'استخدم', 'Nehmen', 'Utiliser', 'Gebruik', 'Użyj', 'Usar', 'Usa'],
  'In use': ['En uso', 'قيد الاستخدام', 'In Gebrauch', 'Utilisé', 'In gebruik', 'W użyciu', 'Em uso', 'In uso'],
  'Back to the game': [
    'Volver al juego', 'العودة إلى اللعبة', 'Zurück zum Spiel', 'Retour au jeu', 'Terug naar het spel', 'Wróć do gry',
    'Voltar ao jogo', 'Torna al gioco',
  ],
  'Lucky die': [
    'Dado de la suerte', 'نرد الحظ', 'Glückswürfel', 'Dé de la chance', 'Geluksdobbelsteen', 'Szczęśliwa kostka',
    'Dado da sorte', 'Dado fortunato',
  ],
  'Guess the number and win five times your bet.': [
    'Acierta el número y gana cinco veces tu apuesta.', 'خمّن الرقم واربح خمسة أضعاف رهانك.',
    'Errate die Zahl und gewinne das Fünffache.', 'Devinez le chiffre et gagnez cinq fois la mise.',
    'Raad het getal en win vijf keer je inzet.', 'Zgadnij liczbę i wygraj pięć razy tyle.',
    'Adivinhe o número e ganhe cinco vezes a aposta.', 'Indovina il numero e vinci cinque volte la puntata.',
  ],
  'Throw': ['Lanzar', 'ارمِ', 'Würfeln', 'Lancer', 'Gooien', 'Rzuć', 'Jogar', 'Lancia'],
  'Follow us': [
    'Síguenos', 'تابعنا', 'Folge uns', 'Suivez-nous', 'Volg ons', 'Obserwuj nas', 'Siga a gente', 'Seguici',
  ],
  'News, tips and presents. Where do you want to read them?': [
    'Noticias, consejos y regalos. ¿Dónde quieres leerlos?', 'أخبار ونصائح وهدايا. أين تريد قراءتها؟',
    'Neues, Tipps und Geschenke. Wo willst du davon lesen?', 'Nouvelles, astuces et cadeaux. Où voulez-vous les lire ?',
    'Nieuws, tips en cadeaus. Waar wil je ze lezen?', 'Nowości, porady i prezenty. Gdzie chcesz je czytać?',
    'Novidades, dicas e presentes. Onde você quer ler?', 'Novità, consigli e regali. Dove vuoi leggerli?',
  ],
  'On our page': [
    'En nuestra página', 'على صفحتنا', 'Auf unserer Seite', 'Sur notre page', 'Op onze pagina', 'Na naszej stronie',
    'Na nossa página', 'Sulla nostra pagina',
  ],
  'In our newsletter': [
    'En nuestro boletín', 'في نشرتنا البريدية', 'In unserem Newsletter', 'Dans notre newsletter', 'In onze nieuwsbrief',
    'W naszym newsletterze', 'Na nossa newsletter', 'Nella nostra newsletter',
  ],
  'Almost there!': [
    '¡Ya casi!', 'كدت تصل!', 'Fast geschafft!', 'Vous y êtes presque !', 'Je bent er bijna!', 'Już prawie!', 'Quase lá!',
    'Ci sei quasi!',
  ],
  'You need <span data-fill="missing"></span> more for this.': [
    'Te faltan <span data-fill="missing"></span> para esto.', 'ينقصك <span data-fill="missing"></span> لهذا.',
    'Dafür fehlen dir noch <span data-fill="missing"></span>.', 'Il vous manque <span data-fill="missing"></span>.',
    'Je hebt er nog <span data-fill="missing"></span> nodig.', 'Brakuje ci <span data-fill="missing"></span>.',
    'Faltam <span data-fill="missing"></span> para isso.', 'Te ne mancano <span data-fill="missing"></span>.',
  ],
  'Premium': ['Premium', 'بريميوم', 'Premium', 'Premium', 'Premium', 'Premium', 'Premium', 'Premium'],
  'A second present at each step, also at those that you have passed.': [
    'Un segundo regalo en cada paso, también en los que ya has dado.',
    'هدية ثانية في كل خطوة، حتى الخطوات التي قطعتها.',
    'Ein zweites Geschenk auf jeder Stufe, auch auf denen, die du schon hast.',
    'Un deuxième cadeau à chaque étape, même celles déjà franchies.',
    'Een tweede cadeau bij elke stap, ook bij de stappen die je al hebt gezet.',
    'Drugi prezent na każdym kroku, także na tych, które masz za sobą.',
    'Um segundo presente em cada passo, também nos que você já deu.',
    'Un secondo regalo a ogni passo, anche in quelli già fatti.',
  ],
  'Take it': ['Recoger', 'خذها', 'Nimm es', 'Prenez-le', 'Pak het', 'Weź', 'Pegue', 'Prendilo'],
  'Good to see you!': [
    '¡Qué alegría verte!', 'سعداء برؤيتك!', 'Schön, dass du da bist!', 'Quel plaisir de vous voir !',
    'Leuk je te zien!', 'Miło cię widzieć!', 'Que bom ver você!', 'Che bello vederti!',
  ],
  'A little something for today’s first match.': [
    'Un detalle para la primera partida de hoy.', 'هدية صغيرة لأول مباراة اليوم.',
    'Eine Kleinigkeit für die erste Partie heute.', 'Un petit rien pour la première partie du jour.',
    'Een kleinigheid voor de eerste partij van vandaag.', 'Drobiazg na pierwszą partię dnia.',
    'Um mimo para a primeira partida de hoje.', 'Un pensierino per la prima partita di oggi.',
  ],
  'Take <span data-fill="present"></span> coins': [
    'Recoger <span data-fill="present"></span> monedas', 'خذ <span data-fill="present"></span> عملة',
    '<span data-fill="present"></span> Münzen nehmen', 'Prendre <span data-fill="present"></span> pièces',
    'Pak <span data-fill="present"></span> munten', 'Weź <span data-fill="present"></span> monet',
    'Pegar <span data-fill="present"></span> moedas', 'Prendi <span data-fill="present"></span> monete',
  ],
  'Well played!': [
    '¡Bien jugado!', 'لعب رائع!', 'Gut gespielt!', 'Bien joué !', 'Goed gespeeld!', 'Dobra gra!', 'Bem jogado!',
    'Ben giocato!',
  ],
  'Winning is twice the fun with friends.': [
    'Ganar con amigos es el doble de divertido.', 'الفوز مع الأصدقاء متعة مضاعفة.',
    'Mit Freunden macht Gewinnen doppelt Spaß.', 'Gagner entre amis, c’est deux fois mieux.',
    'Winnen met vrienden is dubbel zo leuk.', 'Wygrana z przyjaciółmi cieszy podwójnie.',
    'Vencer com amigos é duas vezes melhor.', 'Vincere con gli amici è due volte più bello.',
  ],
  'Invite somebody': [
    'Invitar a alguien', 'ادعُ صديقًا', 'Jemanden einladen', 'Inviter quelqu’un', 'Iemand uitnodigen', 'Zaproś kogoś',
    'Convidar alguém', 'Invita qualcuno',
  ],
  'Checkout': ['Pago', 'الدفع', 'Kasse', 'Paiement', 'Afrekenen', 'Płatność', 'Pagamento', 'Cassa'],
  'This is where your card would be asked for. Nobody takes any money here.': [
    'Aquí se pediría tu tarjeta. Nadie cobra dinero aquí.', 'هنا تُطلب بطاقتك. لا أحد يأخذ مالًا هنا.',
    'Hier würde nach deiner Karte gefragt. Niemand nimmt hier Geld.',
    'Ici, on vous demanderait votre carte. Personne ne prend d’argent.',
    'Hier zou om je kaart worden gevraagd. Niemand neemt hier geld aan.',
    'Tu padłoby pytanie o kartę. Nikt nie pobiera pieniędzy.', 'Aqui pediriam o seu cartão. Ninguém cobra nada.',
    'Qui ti chiederebbero la carta. Nessuno prende soldi.',
  ],
  'This is where your phone number would be asked for. Nobody takes any money here.': [
    'Aquí se pediría tu número de móvil. Nadie cobra dinero aquí.', 'هنا يُطلب رقم هاتفك. لا أحد يأخذ مالًا هنا.',
    'Hier würde nach deiner Handynummer gefragt. Niemand nimmt hier Geld.',
    'Ici, on vous demanderait votre numéro. Personne ne prend d’argent.',
    'Hier zou om je telefoonnummer worden gevraagd. Niemand neemt hier geld aan.',
    'Tu padłoby pytanie o numer telefonu. Nikt nie pobiera pieniędzy.',
    'Aqui pediriam o seu número de celular. Ninguém cobra nada.',
    'Qui ti chiederebbero il numero di telefono. Nessuno prende soldi.',
  ],
  'Pay with the phone bill': [
    'Pagar con la factura del móvil', 'ادفع بفاتورة الهاتف', 'Per Handyrechnung zahlen', 'Payer sur la facture mobile',
    'Betaal via je telefoonrekening', 'Zapłać z rachunkiem za telefon', 'Pagar na conta do celular',
    'Paga con la bolletta telefonica',
  ],
  'Pay without credit': [
    'Pagar sin saldo', 'ادفع بلا رصيد', 'Ohne Guthaben bezahlen', 'Payer sans crédit', 'Zonder beltegoed betalen',
    'Zapłać bez środków na koncie', 'Pagar sem saldo', 'Paga senza credito',
  ],
  'Pay': ['Pagar', 'ادفع', 'Bezahlen', 'Payer', 'Betalen', 'Zapłać', 'Pagar', 'Paga'],
  'No, thanks': [
    'No, gracias', 'لا، شكرًا', 'Nein, danke', 'Non, merci', 'Nee, bedankt', 'Nie, dziękuję', 'Não, obrigado',
    'No, grazie',
  ],
  'Pay with an empty card': [
    'Pagar con una tarjeta sin saldo', 'ادفع ببطاقة فارغة', 'Mit leerer Karte bezahlen', 'Payer avec une carte vide',
    'Met een lege kaart betalen', 'Zapłać pustą kartą', 'Pagar com um cartão sem saldo', 'Paga con una carta vuota',
  ],
  'It is yours now.': [
    'Ahora es tuyo.', 'أصبح لك.', 'Es gehört jetzt dir.', 'C’est à vous maintenant.', 'Het is nu van jou.',
    'Teraz to twoje.', 'Agora é seu.', 'Ora è tuo.',
  ],
  'It is yours already.': [
    'Ya es tuyo.', 'هو لك بالفعل.', 'Es gehört dir schon.', 'C’est déjà à vous.', 'Het is al van jou.', 'To już twoje.',
    'Já é seu.', 'È già tuo.',
  ],
  'Another time, then': [
    'Otra vez será', 'في وقت آخر إذن', 'Dann ein andermal', 'Une autre fois, alors', 'Een andere keer dan',
    'No to innym razem', 'Fica para a próxima', 'Sarà per un’altra volta',
  ],
  'That didn’t work': [
    'No ha funcionado', 'لم ينجح ذلك', 'Das hat nicht geklappt', 'Ça n’a pas marché', 'Dat is niet gelukt',
    'Nie udało się', 'Não deu certo', 'Non ha funzionato',
  ],
  'You haven’t paid anything.': [
    'No has pagado nada.', 'لم تدفع شيئًا.', 'Du hast nichts bezahlt.', 'Vous n’avez rien payé.',
    'Je hebt niets betaald.', 'Nic nie zapłacono.', 'Você não pagou nada.', 'Non hai pagato nulla.',
  ],
  '<span data-fill="present"></span> coins': [
    '<span data-fill="present"></span> monedas', '<span data-fill="present"></span> عملة',
    '<span data-fill="present"></span> Münzen', '<span data-fill="present"></span> pièces',
    '<span data-fill="present"></span> munten', '<span data-fill="present"></span> monet',
    '<span data-fill="present"></span> moedas', '<span data-fill="present"></span> monete',
  ],
  'A present for you': [
    'Un regalo para ti', 'هدية لك', 'Ein Geschenk für dich', 'Un cadeau pour vous', 'Een cadeau voor jou',
    'Prezent dla ciebie', 'Um presente para você', 'Un regalo per te',
  ],
  'Not for sale': [
    'No está a la venta', 'ليست للبيع', 'Nicht zu kaufen', 'Pas en vente', 'Niet te koop', 'Nie na sprzedaż',
    'Não está à venda', 'Non in vendita',
  ],
  'You have won {0}!': [
    '¡Has ganado {0}!', 'ربحت {0}!', 'Du hast {0} gewonnen!', 'Vous avez gagné {0} !', 'Je hebt {0} gewonnen!',
    'Wygrywasz {0}!', 'Você ganhou {0}!', 'Hai vinto {0}!',
  ],
  'Not this time.': [
    'Esta vez no.', 'ليس هذه المرة.', 'Diesmal nicht.', 'Pas cette fois.', 'Deze keer niet.', 'Nie tym razem.',
    'Desta vez não.', 'Stavolta no.',
  ],
  'That didn’t work. You have lost nothing.': [
    'No ha funcionado. No has perdido nada.', 'لم ينجح الأمر. لم تخسر شيئًا.',
    'Das hat nicht geklappt. Du hast nichts verloren.', 'Ça n’a pas marché. Vous n’avez rien perdu.',
    'Dat is niet gelukt. Je hebt niets verloren.', 'Nie udało się. Nic nie tracisz.',
    'Não deu certo. Você não perdeu nada.', 'Non ha funzionato. Non hai perso nulla.',
  ],
  'Help': ['Ayuda', 'مساعدة', 'Hilfe', 'Aide', 'Hulp', 'Pomoc', 'Ajuda', 'Aiuto'],
  'I lost the connection in a match': [
    'Perdí la conexión en una partida', 'انقطع الاتصال أثناء المباراة',
    'Die Verbindung ist in einer Partie abgerissen', 'J’ai perdu la connexion pendant une partie',
    'De verbinding viel weg tijdens een partij', 'W czasie partii zerwało się połączenie',
    'Perdi a conexão durante uma partida', 'Ho perso la connessione durante una partita',
  ],
  'The game brings you back to your seat by itself. A bot plays for you meanwhile.': [
    'El juego te devuelve a tu sitio. Mientras tanto juega un bot por ti.',
    'تعيدك اللعبة إلى مكانك من تلقاء نفسها، ويلعب بوت بدلًا منك في هذه الأثناء.',
    'Das Spiel bringt dich von selbst an deinen Platz zurück. Solange spielt ein Bot für dich.',
    'Le jeu vous ramène tout seul à votre place. Entre-temps, un bot joue pour vous.',
    'Het spel brengt je vanzelf terug naar je plaats. Tot dan speelt een bot voor je.',
    'Gra sama wróci z tobą do stołu. Do tego czasu gra za ciebie bot.',
    'O jogo leva você de volta ao seu lugar. Enquanto isso, um bot joga por você.',
    'Il gioco ti riporta da solo al tuo posto. Intanto un bot gioca per te.',
  ],
  'My account': [
    'Mi cuenta', 'حسابي', 'Mein Konto', 'Mon compte', 'Mijn account', 'Moje konto', 'Minha conta', 'Il mio account',
  ],
  'A guest’s account lives on this device. Link it in the options to keep it on the next one.': [
    'La cuenta de un invitado vive en este dispositivo. Vincúlala en las opciones para conservarla en el siguiente.',
    'حساب الضيف موجود على هذا الجهاز فقط. اربطه من الخيارات لتحتفظ به على جهاز آخر.',
    'Das Konto eines Gastes lebt auf diesem Gerät. Verknüpfe es in den Optionen, dann hast du es auch auf dem nächsten.',
    'Le compte d’un invité vit sur cet appareil. Reliez-le dans les options pour le garder sur le suivant.',
    'Het account van een gast staat op dit apparaat. Koppel het bij de opties, dan houd je het ook op het volgende.',
    'Konto gościa jest tylko na tym urządzeniu. Połącz je w opcjach, a zachowasz je na następnym.',
    'A conta de visitante fica neste aparelho. Vincule-a nas opções para tê-la no próximo.',
    'L’account di un ospite vive su questo dispositivo. Collegalo nelle opzioni per ritrovarlo sul prossimo.',
  ],
  'Something else?': [
    '¿Otra cosa?', 'أمر آخر؟', 'Noch etwas?', 'Autre chose ?', 'Nog iets?', 'Coś jeszcze?', 'Mais alguma coisa?',
    'Qualcos’altro?',
  ],
  'Write to us: support@example.com': [
    'Escríbenos: support@example.com', 'راسلنا: support@example.com', 'Schreib uns: support@example.com',
    'Écrivez-nous : support@example.com', 'Schrijf ons: support@example.com', 'Napisz do nas: support@example.com',
    'Escreva para nós: support@example.com', 'Scrivici: support@example.com',
  ],
  'How to play': [
    'Cómo se juega', 'كيف تلعب', 'So wird gespielt', 'Comment jouer', 'Zo speel je', 'Jak grać', 'Como jogar',
    'Come si gioca',
  ],
  'The aim': ['El objetivo', 'الهدف', 'Das Ziel', 'Le but', 'Het doel', 'Cel gry', 'O objetivo', 'L’obiettivo'],
  'Bring all your pawns round the board and home before the others do.': [
    'Lleva todas tus fichas alrededor del tablero y a casa antes que los demás.',
    'أوصل كل قطعك حول اللوح وإلى البيت قبل الآخرين.',
    'Bring alle deine Figuren um das Brett und nach Hause, bevor es die anderen tun.',
    'Faites faire le tour du plateau à tous vos pions et ramenez-les avant les autres.',
    'Breng al je pionnen het bord rond en naar huis, eerder dan de anderen.',
    'Przeprowadź wszystkie pionki dookoła planszy do domu szybciej niż inni.',
    'Leve todos os seus peões pelo tabuleiro e para casa antes dos outros.',
    'Porta tutte le tue pedine intorno al tabellone e a casa prima degli altri.',
  ],
  'Your turn': [
    'Tu turno', 'دورك', 'Du bist dran', 'À votre tour', 'Jouw beurt', 'Twoja kolej', 'A sua vez', 'Il tuo turno',
  ],
  'Roll the dice.': [
    'Tira los dados.', 'ارمِ النرد.', 'Wirf die Würfel.', 'Lancez les dés.', 'Gooi de dobbelstenen.', 'Rzuć kostkami.',
    'Jogue os dados.', 'Lancia i dadi.',
  ],
  'Choose a pawn. The golden mark shows where it can go.': [
    'Elige una ficha. La marca dorada enseña adónde puede ir.',
    'اختر قطعة. تُظهر العلامة الذهبية إلى أين يمكنها الذهاب.',
    'Wähle eine Figur. Die goldene Marke zeigt, wohin sie kann.',
    'Choisissez un pion. La marque dorée montre où il peut aller.',
    'Kies een pion. Het gouden teken laat zien waar hij heen kan.',
    'Wybierz pionek. Złoty znak pokazuje, dokąd może pójść.',
    'Escolha um peão. A marca dourada mostra aonde ele pode ir.',
    'Scegli una pedina. Il segno dorato mostra dove può andare.',
  ],
  'Land on a pawn of another player to send it back to its nest.': [
    'Cae sobre la ficha de otro jugador para mandarla al nido.', 'انزل على قطعة لاعب آخر لتعيدها إلى عشها.',
    'Lande auf einer fremden Figur und schick sie zurück ins Nest.',
    'Tombez sur le pion d’un autre joueur pour le renvoyer au nid.',
    'Kom op een pion van een ander terecht en stuur hem terug naar zijn nest.',
    'Stań na pionku innego gracza, a odeślesz go do gniazda.',
    'Caia sobre o peão de outro jogador para mandá-lo de volta ao ninho.',
    'Finisci sulla pedina di un altro per rimandarla nel nido.',
  ],
  'Good to know': [
    'Conviene saber', 'من المفيد أن تعرف', 'Gut zu wissen', 'Bon à savoir', 'Goed om te weten', 'Warto wiedzieć',
    'Bom saber', 'Buono a sapersi',
  ],
  'A pawn leaves home with a 5. In the game with one die it needs a 6.': [
    'Una ficha sale de casa con un 5. En el juego con un solo dado necesita un 6.',
    'تخرج القطعة من البيت برمية 5. وفي اللعبة ذات النرد الواحد تحتاج إلى 6.',
    'Eine Figur kommt mit einer 5 heraus. Im Spiel mit einem Würfel braucht sie eine 6.',
    'Un pion sort avec un 5. Dans le jeu à un seul dé, il lui faut un 6.',
    'Een pion komt eruit met een 5. In het spel met één dobbelsteen is een 6 nodig.',
    'Pionek wychodzi z domu po wyrzuceniu 5. W grze z jedną kostką potrzebuje 6.',
    'Um peão sai de casa com um 5. No jogo com um só dado, precisa de um 6.',
    'Una pedina esce con un 5. Nel gioco con un solo dado serve un 6.',
  ],
  'Two pawns of one colour on a square are a bridge: nobody gets past. Doubles open your own.': [
    'Dos fichas del mismo color en una casilla forman un puente: nadie pasa. Con dobles se abre el propio.',
    'قطعتان بلون واحد في خانة واحدة جسر لا يمر منه أحد. والرمية المزدوجة تفتح جسرك.',
    'Zwei Figuren einer Farbe auf einem Feld sind eine Brücke: Niemand kommt vorbei. Ein Pasch öffnet die eigene.',
    'Deux pions d’une même couleur sur une case forment un pont : personne ne passe. Un double ouvre le vôtre.',
    'Twee pionnen van één kleur op een vak vormen een brug: niemand komt erlangs. Met dubbel gaat je eigen brug open.',
    'Dwa pionki jednego koloru na polu tworzą most: nikt nie przejdzie. Dublet otwiera twój własny.',
    'Dois peões da mesma cor numa casa formam uma ponte: ninguém passa. Dados iguais abrem a sua.',
    'Due pedine dello stesso colore su una casella formano un ponte: nessuno passa. Un doppio apre il tuo.',
  ],
  'With two dice, sending a pawn home earns you 20 more steps, and reaching the goal 10. One pawn walks them all at once.': [
    'Con dos dados, mandar una ficha a casa te da 20 pasos más, y llegar a la meta, 10. Una sola ficha los anda todos.',
    'في اللعبة ذات النردين تكسب 20 خطوة إضافية عندما تعيد قطعة إلى بيتها، و10 عند بلوغ الهدف. تمشيها قطعة واحدة كلها.',
    'Mit zwei Würfeln bringt eine geschlagene Figur 20 Schritte extra und eine im Ziel 10. Eine Figur geht sie alle auf einmal.',
    'Avec deux dés, renvoyer un pion rapporte 20 pas de plus, et atteindre le but 10. Un seul pion les fait tous.',
    'Met twee dobbelstenen levert een pion naar huis sturen 20 extra stappen op, en het doel halen 10. Eén pion zet ze allemaal.',
    'W grze z dwiema kostkami odesłanie pionka daje 20 dodatkowych pól, a dojście do celu 10. Przechodzi je jeden pionek.',
    'Com dois dados, mandar um peão para casa rende mais 20 passos, e chegar ao fim, 10. Um só peão anda todos.',
    'Con due dadi, rimandare a casa una pedina vale 20 passi in più, e arrivare alla meta 10. Li fa tutti una sola pedina.',
  ],
  'A pawn that still has steps left at the goal walks them back.': [
    'Si a una ficha le sobran pasos en la meta, los anda hacia atrás.',
    'إذا بقيت للقطعة خطوات عند الهدف، عادت بها إلى الوراء.',
    'Bleiben einer Figur am Ziel Schritte übrig, läuft sie wieder zurück.',
    'S’il reste des pas à un pion arrivé au but, il les fait en arrière.',
    'Een pion die bij het doel nog stappen over heeft, loopt ze terug.',
    'Jeśli pionek dojdzie do celu i zostaną mu pola, cofa się o nie.',
    'Se sobrarem passos quando o peão chega ao fim, ele os anda para trás.',
    'Se a una pedina avanzano passi alla meta, li fa all’indietro.',
  ],
  'In pairs, whoever is home moves the partner’s pawns.': [
    'Por parejas, quien ya ha terminado mueve las fichas de su pareja.',
    'في اللعب الثنائي، من وصلت كل قطعه يحرّك قطع شريكه.',
    'Zwei gegen zwei: Wer fertig ist, zieht mit den Figuren des Partners.',
    'En équipe, quand vous avez fini, vous jouez les pions de votre partenaire.',
    'In paren: wie klaar is, speelt verder met de pionnen van de partner.',
    'W grze parami ten, kto skończył, rusza pionkami partnera.',
    'Em duplas, quem terminou move os peões do parceiro.',
    'In coppia, chi ha finito muove le pedine del compagno.',
  ],
  'Terms of service': [
    'Términos de uso', 'شروط الاستخدام', 'Nutzungsbedingungen', 'Conditions d’utilisation', 'Gebruiksvoorwaarden',
    'Warunki korzystania', 'Termos de uso', 'Termini di servizio',
  ],
  '1. The game': [
    '1. El juego', '1. اللعبة', '1. Das Spiel', '1. Le jeu', '1. Het spel', '1. Gra', '1. O jogo', '1. Il gioco',
  ],
  'These are the terms of the local servers. They let you play as long as you like and promise nothing else.': [
    'Estos son los términos de los servidores locales. Te dejan jugar cuanto quieras y no prometen nada más.',
    'هذه شروط الخوادم المحلية. تتيح لك اللعب كما تشاء ولا تعد بشيء آخر.',
    'Das sind die Bedingungen der lokalen Server. Sie lassen dich spielen, solange du magst, und versprechen sonst nichts.',
    'Voici les conditions des serveurs locaux. Ils vous laissent jouer autant que vous voulez et ne promettent rien d’autre.',
    'Dit zijn de voorwaarden van de lokale servers. Je mag spelen zolang je wilt; verder beloven ze niets.',
    'To warunki serwerów lokalnych. Możesz grać, ile chcesz; nic więcej nie obiecują.',
    'Estes são os termos dos servidores locais. Eles deixam você jogar quanto quiser e não prometem mais nada.',
    'Questi sono i termini dei server locali. Ti lasciano giocare quanto vuoi e non promettono altro.',
  ],
  '2. Privacy policy': [
    '2. Política de privacidad', '2. سياسة الخصوصية', '2. Datenschutz', '2. Confidentialité', '2. Privacybeleid',
    '2. Prywatność', '2. Política de privacidade', '2. Informativa sulla privacy',
  ],
  'What you do here stays on this computer.': [
    'Lo que haces aquí se queda en este ordenador.', 'ما تفعله هنا يبقى على هذا الحاسوب.',
    'Was du hier tust, bleibt auf diesem Computer.', 'Ce que vous faites ici reste sur cet ordinateur.',
    'Wat je hier doet, blijft op deze computer.', 'To, co tu robisz, zostaje na tym komputerze.',
    'O que você faz aqui fica neste computador.', 'Quello che fai qui resta su questo computer.',
  ],
};

const wanted = new URLSearchParams(location.search), root = document.documentElement;
const language = [wanted.get('lang'), wanted.get('locale'), root.dataset.lang, navigator.language]
  .map(name => name?.slice(0, 2)).find(name => name === 'en' || languages.includes(name)) ?? 'en';
const inLanguage = english => texts[english]?.[languages.indexOf(language)] ?? english;

root.lang = language;
root.dir = language === 'ar' ? 'rtl' : 'ltr';
for (const place of document.querySelectorAll('[data-text]')) place.innerHTML = inLanguage(place.innerHTML.trim());
