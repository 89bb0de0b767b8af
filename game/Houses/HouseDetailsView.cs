using Brindle;
using Nightlore.Engine;

namespace Nightlore;

public sealed class HouseDetailsView : UICanvasComponentView<HouseDetailsViewModel>, IHouseRoom
{
    [Authored] private Dropdown powerDropdown = null!;
    [Authored] private SwitchToggle approvalToggle = null!;
    [Authored] private List<int> houseMinPowers = [];
    [Inject] private ILocalization localization = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        powerDropdown.SetOptions(houseMinPowers.Select(x => x == 0
            ? localization.GetLocalizedString("UI/HouseAnyPower") ?? ""
            : LocalizeFormatterUtility.ToShortDigit(x, localization.GetSelectedLocaleCode())));
        ShowMinPower();
        approvalToggle.SetToggleStart(ViewModel.IsApprovalRequired);
        ViewModel.HouseChanged += ShowRules;
        ViewModel.RefreshAsync().Forget();
    }

    protected override void OnViewReturn() => ViewModel.RefreshAsync().Forget();

    protected override void OnDestroyed()
    {
        ViewModel.HouseChanged -= ShowRules;
        base.OnDestroyed();
    }

    [Wired]
    public async Task UpdateMinPower(int choice)
    {
        if (!await ViewModel.UpdateMinPowerAsync(houseMinPowers[choice]))
            ShowMinPower();
    }

    [Wired]
    public async Task UpdateApprovalRequired()
    {
        var wished = approvalToggle.IsOn;
        if (wished != ViewModel.IsApprovalRequired && !await ViewModel.UpdateApprovalRequiredAsync(wished))
            approvalToggle.SetToggleStart(!wished);
    }

    private void ShowRules()
    {
        ShowMinPower();
        if (approvalToggle.IsOn != ViewModel.IsApprovalRequired)
            approvalToggle.SetToggleStart(ViewModel.IsApprovalRequired);
    }

    private void ShowMinPower() => powerDropdown.SetValueWithoutNotify(Math.Max(0, houseMinPowers.FindLastIndex(x => x == ViewModel.CurrentMinPower)));
}
