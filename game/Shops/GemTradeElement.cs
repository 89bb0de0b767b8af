using Brindle.Battle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The cell of a trade that gives a gem. It shows which stat the gem raises.</summary>
public sealed class GemTradeElement : ShopTradeElement
{
    private IModelMultiContainerProvider catalogue = null!;
    private GemDetails? details;

    public GemDetails? Details
    {
        get => details;
        private set
        {
            if (!SetProperty(ref details, value))
                return;
            OnPropertyChanged(nameof(NameKey));
            OnPropertyChanged(nameof(StatNameKey));
            OnPropertyChanged(nameof(StatNameShortKey));
            OnPropertyChanged(nameof(StatIconAsset));
            OnPropertyChanged(nameof(StatValue));
        }
    }

    public string NameKey => Details?.FamilyName ?? "";
    public string StatNameKey => Details?.StatNameKey ?? "";
    public string StatNameShortKey => Details?.StatNameShortKey ?? "";
    public string StatIconAsset => Details?.StatIconAsset ?? "";
    public long StatValue => Details?.StatValue ?? 0;

    [Inject]
    public void Construct(IModelMultiContainerProvider catalogue)
    {
        this.catalogue = catalogue;
        ReadDetails();
    }

    public override void OnUpdated()
    {
        base.OnUpdated();
        ReadDetails();
    }

    private void ReadDetails()
    {
        if (Item?.Icon?.Gems?.Keys.FirstOrDefault() is { } name && catalogue?.Get<Gem>(name) is { } gem)
            Details = new(gem, catalogue.BattleStatsProvider);
    }
}
