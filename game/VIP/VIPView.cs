using Brindle;
using CommunityToolkit.Mvvm.Input;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Shows the player's loyalty level, its bonuses and its deals.</summary>
/// <remarks>User object: the level whose deals are shown first; by default the player's own.</remarks>
public sealed class VIPView : UICanvasComponentView<VIPViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected override void OnViewInitialize(object?[]? userObjects) => ViewModel.Initialize(userObjects?.FirstOrDefault() switch
    {
        int level => level,
        long level => level,
        string text when long.TryParse(text, out var level) => level,
        _ => -1,
    });

    protected override Task OnFetchViewDataAsync() => ViewModel.FetchAsync();
}

/// <summary>The experience that a deal adds.</summary>
public sealed class VIPDealsWithEXP
{
    [Authored] public string pkgName = "";
    [Authored] public int expPercent;
}

/// <summary>The deals of one level. Those above the player's level are locked.</summary>
[DefaultListElement(typeof(VIPDealsElement))]
public sealed class VIPDealsContentProvider : ListContentProviderAsync<VIPDealsDetails>
{
    [Authored] private PropertyBindingReference<int> m_CurrentVIPLevel = new();
    [Authored] private PropertyBindingReference<int> m_PlayerVIP = new();
    [Authored] private PropertyBindingReference<IRelayCommand<int>> m_ClaimCommand = new();
    [Authored] private List<VIPDealsWithEXP> VIPDealsWithEXP = [];
    [Inject] private INLInventoryProvider inventory = null!;

    public int CurrentVIPLevel { get; private set; }
    public int PlayerVIP { get; private set; }
    public long StonesHeld => inventory.GetAmount(InventoryKeys.TotalStones);

    public int ExpBonusOf(string? package) => VIPDealsWithEXP.Find(x => x.pkgName == package)?.expPercent ?? 0;

    public void Claim(int deal)
    {
        if (m_ClaimCommand.GetValue() is { } claim && claim.CanExecute(deal))
            claim.Execute(deal);
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        m_CurrentVIPLevel.Bind(this, SetCurrent);
        m_PlayerVIP.Bind(this, SetPlayer);
        m_ClaimCommand.Bind(this);
    }

    protected override void OnDestroyed()
    {
        m_CurrentVIPLevel.Unbind(SetCurrent);
        m_PlayerVIP.Unbind(SetPlayer);
        m_ClaimCommand.Unbind();
        base.OnDestroyed();
    }

    private void SetCurrent(int level)
    {
        CurrentVIPLevel = level;
        ContentLayout?.MarkForRebuild();
    }

    private void SetPlayer(int level)
    {
        PlayerVIP = level;
        ContentLayout?.MarkForRebuild();
    }
}

public sealed class VIPDealsElement : ListElementT<VIPDealsDetails>
{
    [Authored] private Button ClaimButton = null!;
    [Authored] private Button GetButton = null!;
    [Authored] private SceneObject? ClaimCompleteIcon;
    [Authored] private SceneObject? LockedText;
    [Authored] private SceneObject? CostContainer;

    public long Held => Provider?.StonesHeld ?? 0;
    public bool CanConsume => Item is { } deal && Held >= deal.VIPDeal.Cost;
    public int ExpBonus => Provider?.ExpBonusOf(Item?.VIPDeal.Pkg) ?? 0;
    public bool HasEXPBonus => ExpBonus > 0;

    private VIPDealsContentProvider? Provider => ContentProvider as VIPDealsContentProvider;

    public override void OnUpdated()
    {
        base.OnUpdated();
        OnPropertyChanged(nameof(Held));
        OnPropertyChanged(nameof(CanConsume));
        OnPropertyChanged(nameof(ExpBonus));
        OnPropertyChanged(nameof(HasEXPBonus));
        if (Provider is not { } provider || Item is not { } deal)
            return;
        var isLocked = provider.PlayerVIP < provider.CurrentVIPLevel;
        var isOpen = !isLocked && !deal.VIPDeal.Claimed;
        LockedText?.SetActive(isLocked);
        CostContainer?.SetActive(isOpen && deal.HasCost);
        ClaimButton.SceneObject.SetActive(isOpen && deal.HideCost);
        GetButton.SceneObject.SetActive(isOpen && deal.HasCost);
        GetButton.Interactable = CanConsume;
        ClaimCompleteIcon?.SetActive(!isLocked && deal.VIPDeal.Claimed);
    }

    [Wired]
    public void Claim() => Provider?.Claim(Index);
}

/// <summary>A row of bonuses. Every other row is a little lighter.</summary>
public sealed class VIPPerksElement : ListElementT<VIPPerksData>
{
    [Authored] private Icon? m_Icon;

    /// <summary>The icons in the order of the rows.</summary>
    [Authored] private List<string> m_Icons = [];

    public override void OnUpdated()
    {
        base.OnUpdated();
        if (GetComponent<Graphic>() is { } ground)
            ground.Color = ground.Color with { A = Index % 2 };
        if (m_Icon is not null && m_Icons.ElementAtOrDefault(Index) is { } icon)
            m_Icon.IconName = icon;
    }
}

[DefaultListElement(typeof(VIPPerksElement))]
public sealed class VIPPerksContentProvider : ListModelContentProvider<VIPPerksData>;
