#include "client/features/campaigns/engine/knock_data.h"

#include "engine/app/application.h"

namespace Kestrow::SDK::Campaign {

KnockData::KnockData(std::string decisionPoint, engine::Table clientData, Completed onKnockCompleted,
                     engine::Table metaData)
    : DecisionPoint(decisionPoint.empty() ? None : std::move(decisionPoint)),
      ClientData(std::move(clientData)),
      MetaData(std::move(metaData)),
      onKnockCompleted_(std::move(onKnockCompleted)) {}

/// A frame later the one who let go has come to an end with what they were doing; and when the program ends, nobody
/// wants to know any more.
KnockData::~KnockData() {
    if (!onKnockCompleted_.IsAlive() || !engine::Application::Exists()) return;
    engine::TaskScheduler::Current().Call(
        0, [answer = onKnockCompleted_, isProcessed = CampaignHandledKnock]() { answer(bool(isProcessed)); });
}

}  // namespace Kestrow::SDK::Campaign
