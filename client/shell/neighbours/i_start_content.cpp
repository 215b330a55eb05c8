#include "client/shell/neighbours/i_start_content.h"

namespace KestrowLib {
namespace {

class NoStartContent : public IStartContent {};

}  // namespace

IStartContent::~IStartContent() = default;

void IStartContent::Describe(engine::ClassBuilder<IStartContent>& type) {
    type.With(IOC::ServiceAttribute().Null<NoStartContent>());
}

}  // namespace KestrowLib
