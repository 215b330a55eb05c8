#include "sandbox/chat/small_talk.h"

#include <algorithm>
#include <iterator>
#include <string_view>

namespace sandbox {
namespace {

constexpr struct {
    std::string_view language;
    const char* lines[4];
} kTalk[] = {{"en",
              {"Hi! Good to see you here.", "Shall we play a match? Just invite me.", "May the dice be kind to you!",
               "I have to go soon. See you at the table!"}},
             {"es",
              {"¡Hola! Qué bien verte por aquí.", "¿Jugamos una partida? Invítame cuando quieras.",
               "¡Que los dados te acompañen!", "Me tengo que ir pronto. ¡Nos vemos en la mesa!"}},
             {"de",
              {"Hallo! Schön, dass du da bist.", "Spielen wir eine Partie? Lad mich einfach ein.",
               "Mögen die Würfel mit dir sein!", "Ich muss bald los. Bis später am Tisch!"}},
             {"fr",
              {"Salut ! Ça fait plaisir de te voir ici.", "On fait une partie ? Invite-moi quand tu veux.",
               "Que les dés soient avec toi !", "Je dois bientôt y aller. À tout à l’heure à la table !"}},
             {"it",
              {"Ciao! Che bello trovarti qui.", "Facciamo una partita? Invitami quando vuoi.",
               "Che i dadi siano con te!", "Tra poco devo andare. Ci vediamo al tavolo!"}},
             {"nl",
              {"Hoi! Leuk je hier te zien.", "Zullen we een potje spelen? Nodig me gerust uit.",
               "Mogen de dobbelstenen met je zijn!", "Ik moet zo gaan. Tot straks aan tafel!"}},
             {"pl",
              {"Cześć! Miło cię tu widzieć.", "Zagramy partię? Po prostu mnie zaproś.", "Niech kości ci sprzyjają!",
               "Niedługo muszę iść. Do zobaczenia przy stole!"}},
             {"pt",
              {"Oi! Que bom te ver por aqui.", "Vamos jogar uma partida? É só me convidar.",
               "Que os dados estejam com você!", "Preciso sair daqui a pouco. Até já na mesa!"}},
             {"ar",
              {"مرحبًا! سعدت برؤيتك هنا.", "هل نلعب جولة؟ ادعُني متى شئت.", "ليكن الحظ مع نردك!",
               "عليّ أن أذهب قريبًا. نلتقي على الطاولة!"}}};

}  // namespace

std::string SmallTalk(const std::string& language, std::size_t number) {
    const auto* const found = std::ranges::find_if(kTalk, [&](const auto& each) { return each.language == language; });
    const auto& lines = found == std::end(kTalk) ? kTalk[0].lines : found->lines;
    return lines[number % std::size(lines)];
}

}  // namespace sandbox
