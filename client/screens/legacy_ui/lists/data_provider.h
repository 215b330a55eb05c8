#pragma once

#include <algorithm>
#include <functional>
#include <memory>
#include <vector>

#include "engine/base/ref.h"
#include "engine/types/type.h"

namespace KestrowLib {

class IDataProvider;
using DataProviderPtr = std::shared_ptr<IDataProvider>;

/// A view that shows what a provider holds.
class IDataBinding : public virtual engine::Tracked {
public:
    /// The data has changed.
    virtual void Updated() = 0;
    virtual DataProviderPtr GetData() const = 0;
    virtual IDataBinding& SetData(DataProviderPtr provider) = 0;
};

/// Something that views show.
class IDataProvider : public virtual engine::Tracked {
public:
    virtual void Register(IDataBinding& binding) = 0;
    virtual void Unregister(IDataBinding& binding) = 0;
    virtual void SetDirty(bool dirty) = 0;
    virtual bool IsDirty() const = 0;
    virtual void SetParent(IDataProvider* parent) = 0;
};

namespace UITypes {

enum class ScrollDirection { Vertical, Horizontal, Free };
std::vector<engine::EnumValue> EnumNames(ScrollDirection*);
enum class ScrollLimitType { Unrestricted, Elastic, Clamped };
std::vector<engine::EnumValue> EnumNames(ScrollLimitType*);
enum class Axis2D { X, Y };
/// How far a row of a list is from what is seen.
enum class VisibilityRangeType { None = -1, Visible, Near, Invisible, Discarded };

/// Knows the views that are bound to it.
class DataBindingLink : public virtual engine::Tracked {
public:
    virtual ~DataBindingLink() = default;
    void NotifyChanged();

protected:
    /// Once.
    void Bind(IDataBinding& binding);
    void Unbind(IDataBinding& binding);

private:
    std::vector<engine::Ref<IDataBinding>> bindings_;
};

/// Base of the records that older screens show. Whoever changes one marks it dirty, which shows in all providers above
/// it, and calls NotifyChanged when the views are to follow:
///   struct Friend : UITypes::DataProvider { std::string name; };
class DataProvider : public DataBindingLink, public IDataProvider {
public:
    void Register(IDataBinding& binding) override { Bind(binding); }
    void Unregister(IDataBinding& binding) override { Unbind(binding); }
    void SetDirty(bool dirty) override;
    bool IsDirty() const override { return isDirty_; }
    void SetParent(IDataProvider* parent) override { parent_ = parent; }
    IDataProvider* Parent() const { return parent_.Get(); }

private:
    engine::Ref<IDataProvider> parent_;
    bool isDirty_ = false;
};

/// What a list shows.
class IListDataProvider : public virtual engine::Tracked {
public:
    virtual int Count() const = 0;
    /// -1 for one that isn't in the list.
    virtual int IndexOf(const IDataProvider* item) const = 0;
    virtual DataProviderPtr Get(int index) const = 0;
};

/// Records in an order. It is the parent of its items: a change of one of them marks the list dirty.
template <class T>
class ListDataProvider : public DataProvider, public IListDataProvider {
public:
    using Item = std::shared_ptr<T>;
    using Items = std::vector<Item>;

    ListDataProvider() = default;
    explicit ListDataProvider(Items data) : data_(std::move(data)) {}

    const Items& GetListData() const { return data_; }
    const Item& operator[](int index) const { return data_[std::size_t(index)]; }
    int Count() const override { return int(data_.size()); }
    DataProviderPtr Get(int index) const override { return data_.at(std::size_t(index)); }
    int IndexOf(const IDataProvider* item) const override {
        for (int i = 0; i < Count(); ++i)
            if (static_cast<const IDataProvider*>(data_[std::size_t(i)].get()) == item) return i;
        return -1;
    }
    bool IsDirty() const override {
        return DataProvider::IsDirty() ||
               std::any_of(data_.begin(), data_.end(), [](const Item& item) { return item->IsDirty(); });
    }

    void Add(Item item) { Insert(Count(), {std::move(item)}); }
    void AddRange(Items items) { Insert(Count(), std::move(items)); }
    /// False, and nothing happens, where there is no item yet.
    bool InsertRange(int index, Items items) { return IsInside(index) && Insert(index, std::move(items)); }
    bool Remove(const Item& item) { return RemoveAt(IndexOf(item.get())); }
    bool RemoveAt(int index) {
        if (!IsInside(index)) return false;
        data_[std::size_t(index)]->SetParent(nullptr);
        data_.erase(data_.begin() + index);
        SetDirty(true);
        return true;
    }
    /// Without a test all of them. True when any has gone.
    bool RemoveAll(const std::function<bool(const T&)>& matches = {}) {
        const auto goes = [&](const Item& item) {
            if (matches && !matches(*item)) return false;
            item->SetParent(nullptr);
            return true;
        };
        if (std::erase_if(data_, goes) == 0) return false;
        SetDirty(true);
        return true;
    }
    bool Clear() { return RemoveAll(); }
    template <class Compare>
    void Sort(Compare comesFirst) {
        std::stable_sort(data_.begin(), data_.end(), [&](const Item& a, const Item& b) { return comesFirst(*a, *b); });
        SetDirty(true);
    }

private:
    bool IsInside(int index) const { return index >= 0 && index < Count(); }
    bool Insert(int index, Items items) {
        for (const Item& item : items) item->SetParent(this);
        data_.insert(data_.begin() + index, items.begin(), items.end());
        SetDirty(true);
        return true;
    }

    Items data_;
};

/// Records that come and go in order. Its capacity is for those who fill it.
template <class T>
class QueueDataProvider : public ListDataProvider<T> {
public:
    using Item = typename ListDataProvider<T>::Item;
    explicit QueueDataProvider(int capacity) : capacity_(capacity) {}

    int Capacity() const { return capacity_; }
    void Enqueue(Item item) { this->Add(std::move(item)); }
    /// None when it is empty.
    Item Peek() const { return this->Count() ? (*this)[0] : nullptr; }
    Item Dequeue() {
        const Item first = Peek();
        this->RemoveAt(0);
        return first;
    }

private:
    int capacity_;
};

/// A row of a list.
class IListElementView {
public:
    virtual ~IListElementView() = default;
    virtual void OnVisibilityUpdated(VisibilityRangeType visibility) = 0;
    virtual VisibilityRangeType GetVisibilityRangeType() const = 0;
};

}  // namespace UITypes
}  // namespace KestrowLib
