/*
 * One deal in the list, shown as locked, open or claimed. OnUpdated announces the values computed
 * from the provider and then switches buttons and icons by the two levels and the deal's record. A
 * press goes through the provider to its claim command with this cell's index.
 */
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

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
        // Without a provider or a deal the objects stay as they were, though the properties have
        // been announced.
        if (Provider is not { } provider || Item is not { } deal)
            return;
        // The level shown is compared with the player's: at player level 3 the deals of level 5
        // are locked, those of level 3 are not.
        var isLocked = provider.PlayerVIP < provider.CurrentVIPLevel;
        var isOpen = !isLocked && !deal.VIPDeal.Claimed;
        LockedText?.SetActive(isLocked);
        CostContainer?.SetActive(isOpen && deal.HasCost);
        // An open deal shows one of the two buttons: ClaimButton if it is free, GetButton if it
        // costs stones.
        ClaimButton.SceneObject.SetActive(isOpen && deal.HideCost);
        GetButton.SceneObject.SetActive(isOpen && deal.HasCost);
        // Stays visible without enough stones, but can't be pressed.
        GetButton.Interactable = CanConsume;
        ClaimCompleteIcon?.SetActive(!isLocked && deal.VIPDeal.Claimed);
    }

    [Wired]
    public void Claim() => Provider?.Claim(Index);
}
