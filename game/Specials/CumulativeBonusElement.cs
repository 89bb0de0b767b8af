using Brindle;
using Brindle.Battle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A bonus on the bar, shown by the first thing of its package.</summary>
public sealed class CumulativeBonusElement : ListElementT<CumulativeBonus>
{
    [Inject] private PackageService packages = null!;
    [Inject] private IModelMultiContainerProvider catalogue = null!;
    [Inject] private IPopupFactory popups = null!;

    private PackageItemData? rewardItem;

    public PackageItemData? RewardItem { get => rewardItem; private set => SetProperty(ref rewardItem, value); }

    [Wired]
    public void ShowInfo() => InfoPopups.Show(RewardItem, canSell: false, catalogue, popups);

    protected override void HandleAfterItemChanged(CumulativeBonus? old, CumulativeBonus? value)
    {
        if (value is not null && old?.PackageName != value.PackageName)
            LoadAsync(value.PackageName).Forget();
    }

    private async Task LoadAsync(string package)
    {
        var payout = await packages.GetPackageAsync(package, ResponseHandling.None);
        if (Item?.PackageName == package)
            RewardItem = payout is null ? null : PackageItemDataContentProvider.ProcessPackagePayout(payout, catalogue).FirstOrDefault();
    }
}

[DefaultListElement(typeof(CumulativeBonusElement))]
public sealed class CumulativeBonusProvider : ListModelContentProvider<CumulativeBonus>;

/// <summary>A bar that runs between two bound values.</summary>
public sealed class SpinBonusBar : Component
{
    private const float Seconds = 0.4f;

    [Authored] private PropertyBindingReference<float> m_From = new();
    [Authored] private PropertyBindingReference<float> m_To = new();
    [Authored] private Image fill = null!;

    private readonly LatestTask run = new();

    protected override void OnCreated() => m_To.Bind(this, Run);

    protected override void OnDestroyed() => m_To.Unbind(Run);

    private void Run(float to) =>
        Animations.AnimateAsync(x => fill.FillAmount = x, m_From.GetValueNoBinding(this), to, Seconds,
            ease: Maths.Easing.OutCubic, token: run.Begin(DestroyToken)).Forget();
}
