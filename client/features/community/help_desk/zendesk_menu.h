#pragma once

#include "client/features/community/help_desk/zendesk_article.h"
#include "client/features/community/help_desk/zendesk_form.h"
#include "client/features/community/help_desk/zendesk_item.h"
#include "client/screens/views/base_ui_view.h"
#include "client/screens/views/kit/dropdown.h"

namespace KestrowLib::Model::Zendesk {

/// The help desk: articles by topics, a search through them, and a letter to the people behind it. Its pages lie on one
/// another; back leads to the one before, which is still there.
class ZendeskMenu : public Kestrow::SDK::Views::BaseUIView {
public:
    static void Describe(engine::ClassBuilder<ZendeskMenu>& type);
    static void ShowZendeskMenu(bool openContactUsFirst);

    engine::Task<> Initialize(const Kestrow::SDK::Views::ViewParameters& parameters) override;
    void OnInputOutOfView() override {}
    bool OnBackKey() override;

protected:
    void Frame() override;

private:
    enum class PageType { List, Search, Article, ContactForm };
    struct Page {
        PageType type = PageType::List;
        std::string title;
        ZendeskEntries entries;  ///< of a list or a search; that of an article alone
    };

    engine::Task<> InitLocales(bool openContactUsFirst);
    void OnLocaleChosen(int index);
    void DisplayAllCategories();
    void SearchArticle();
    void OnItemClicked(const ZendeskEntry& entry);
    void DisplayContactForm();

    /// The answer becomes a page, unless the player has gone elsewhere meanwhile.
    engine::Task<> Load(PageType type, std::string title, engine::Task<ZendeskEntries> answer);
    void Open(Page page);
    void ShowPage();
    void Arrange();
    void ShowLoading(bool isLoading);

    engine::Ref<Kestrow::SDK::UI::Button> backButton_, contactButton_, retryButton_;
    engine::Ref<ZendeskList> scrollContent_;
    engine::Ref<ZendeskArticle> article_;
    engine::Ref<ZendeskForm> contactForm_;
    engine::Ref<LocalizedLabel> navigationText_;
    engine::Ref<engine::TextField> searchField_;
    engine::Ref<engine::SceneObject> greeting_, search_, noArticlesFoundText_, loadingObj_;
    engine::Ref<Kestrow::SDK::UI::Dropdown> localesDropdown_;

    std::vector<std::string> locales_;  ///< as the help desk names them, in the order of the list
    std::vector<Page> pages_;
    std::string lastSearch_;
    int loads_ = 0;
    float height_ = 0;
    bool isLoading_ = false;
};

/// Opens it for the doors that lead there.
struct HelpDesk {
    static void Start();
};

}  // namespace KestrowLib::Model::Zendesk
