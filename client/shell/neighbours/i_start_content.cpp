#include "client/shell/neighbours/i_start_content.h"

#include "client/base/core/neighbours/i_locales.h"

namespace KestrowLib {
namespace {

class NoStartContent : public IStartContent {};

}  // namespace

IStartContent::~IStartContent() = default;

void IStartContent::Describe(engine::ClassBuilder<IStartContent>& type) {
    type.With(IOC::ServiceAttribute().Null<NoStartContent>());
}

void IRemotePicture::ShowLocalizedPicture(const std::string& path, engine::Delegate<void(bool)> onShown) {
    ShowPicture(path + "/" + ILocales::Current().LocaleCode(), std::move(onShown));
}

}  // namespace KestrowLib
