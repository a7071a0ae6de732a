#pragma once

#include "hud/panels/work/ContractFinder.h"
#include "hud/panels/work/WorkView.h"

namespace Zolvan {

/// The city's contracts, filtered and sorted. The order and the point that distances are measured
/// from change only with a new search.
class ContractFinderPanel final : public WorkView {
public:
    static constexpr int AllKinds = -1;

    explicit ContractFinderPanel(CompactCityHud& hud);

    /// Searches anew; an unknown kind is ignored. `Open` alone shows the last results.
    void OpenKind(int newKind);
    int ResultCount() const { return int(results.size()); }
    /// -1 for an empty row.
    int ShownId(int row) const;

    void Refresh() override;

private:
    static constexpr int RowsPerPage = 3;

    struct Row {
        Ref<SceneObject> plate;
        Ref<UiText> title;
        Ref<UiText> story;
        Ref<UiButton> details;
    };

    void BuildFilters();
    void BuildRows();
    void Search();
    Vec3 SearchOrigin() const;
    void TurnPage(int by);
    void RefreshRow(int index);
    std::string Notice() const;

    std::vector<Ref<UiButton>> categories;
    std::array<Row, RowsPerPage> rows;
    Ref<UiButton> sortButton;
    Ref<UiButton> suitableButton;
    Ref<UiButton> previous;
    Ref<UiButton> next;
    Ref<UiText> pageLine;
    Ref<UiText> emptyLine;
    Ref<UiText> notice;

    std::vector<int> results;
    Vec3 origin;
    int kind = AllKinds;
    int page = 0;
    ContractSort sort = ContractSort::Nearest;
    bool suitableOnly = true;
};

} // namespace Zolvan
