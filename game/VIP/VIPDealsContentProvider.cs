/*
 * Feeds the list of deals for one level and gives its cells what they share: the level shown, the
 * player's level, the stones held and the claim command. Three bindings are made on creation and
 * undone on destruction. A change of either level marks the layout for a rebuild, so that cells
 * work out their locks anew.
 */
using Brindle;
using CommunityToolkit.Mvvm.Input;
using Nightlore.Engine;

namespace Nightlore;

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

    /// <summary>
    /// A package without an authored entry has a bonus of 0.
    /// </summary>
    public int ExpBonusOf(string? package) => VIPDealsWithEXP.Find(x => x.pkgName == package)?.expPercent ?? 0;

    public void Claim(int deal)
    {
        // Takes the deal's index in the list. Without a bound command, or when the command refuses
        // that index, nothing happens.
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
        // Needs the same handlers that OnCreated bound, before the base class is taken down.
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
