using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;

namespace Nightlore;

/// <summary>A castle as screens bind to it: its place on the map, its present state, and what the player may order.</summary>
public sealed partial class WarCastleDetails(WarViewModel war, string id) : ObservableObject
{
    private const int MostAttackersShown = 99;
    private const int MostDefendersShown = 200;

    private int index = -1;

    /// <summary>End of the protection after a conquest; 0 without one.</summary>
    [ObservableProperty] private long reconquerAt;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(CanDeclare), nameof(CanAttack), nameof(CanDefend), nameof(HasOrder))]
    private CommandIndicatorType playerCommandType;

    public enum CommandIndicatorType
    {
        None,
        Attack,
        Defend,
        Declare,
    }

    public WarViewModel ViewModel { get; } = war;
    public string Id { get; } = id;
    public WarCastle? WarCastle => ViewModel.CachedClient?.Castles?.GetValueOrDefault(Id);

    /// <summary>The castle's entry in the newest state.</summary>
    public WarCastleInstanceClient? Instance => ViewModel.CurrentWarState?.Castles?.ElementAtOrDefault(index);

    public string NameKey => WarConstants.CastleNameKey(ViewModel.WarMapIndex, Id, ViewModel.IsClusterWar);

    /// <summary>A shorter name for the small castles, which are close together on the map.</summary>
    public string NameShortKey => Points > 1 ? NameKey : WarConstants.CastleShortNameKey(ViewModel.WarMapIndex, Id, ViewModel.IsClusterWar);

    public int Points => WarCastle?.Points ?? 0;

    /// <summary>Text for the points that a house needs to declare on a castle of this size.</summary>
    public string RequirementsKey => $"WarBannerRequirementsLV{Points}";
    public string? Owner => Instance?.Owner;
    public string? BeingAttackedBy => Instance?.BeingAttackedBy;
    public string DefenderHouseNameKey => ViewModel.GetGuildName(Owner, includeServer: true) ?? " ";
    public string AttackerHouseNameKey => ViewModel.GetGuildName(BeingAttackedBy, includeServer: true) ?? " ";
    public string? OwnerIcon => ViewModel.GetGuildDetails(Owner)?.Icon;
    public string? OwnerCrest => OwnerIcon is { } icon ? ModelIconExtensions.GuildIconAddress(icon) : null;
    public List<string>? AttackingPlatoons => Instance?.AttackingPlatoons;
    public List<string>? DefendingPlatoons => Instance?.DefendingPlatoons;
    public int AttackersCounter => Math.Min(AttackingPlatoons?.Count ?? 0, MostAttackersShown);
    public int DefendersCounter => Math.Min(DefendingPlatoons?.Count ?? 0, MostDefendersShown);
    public int AttackersMax => MostAttackersShown;
    public int DefendersMax => MostDefendersShown;
    public bool PlayerOwned => ViewModel.WarGid.Length > 0 && ViewModel.WarGid == Owner;
    public bool PlayerAttacks => ViewModel.WarGid.Length > 0 && ViewModel.WarGid == BeingAttackedBy;
    public bool Vacant => string.IsNullOrEmpty(Owner);
    public bool IsAttacked => !string.IsNullOrEmpty(BeingAttackedBy);
    public bool HasProtectionTime => ReconquerAt > 0 && ViewModel.Now < ReconquerAt;
    public string? PreviousOwner => Instance?.PreviousOwner;
    public List<List<string>>? Log => Instance?.Log;
    public WarBattleResult? LastBattle => Instance?.LastBattle;
    public int NumReplays => Instance?.NumReplays ?? 0;
    public bool HasOrder => PlayerCommandType != CommandIndicatorType.None;
    public bool CanDeclare => PlayerCommandType == CommandIndicatorType.Declare;
    public bool CanAttack => PlayerCommandType == CommandIndicatorType.Attack;
    public bool CanDefend => PlayerCommandType == CommandIndicatorType.Defend;

    /// <summary>Takes over a new state and announces only what has changed.</summary>
    public void SetClient(WarCastleInstanceClient castle, int at, WarDiff diff)
    {
        index = at;
        if (diff.HasChanged(nameof(Owner)))
        {
            Announce(nameof(Owner), nameof(DefenderHouseNameKey), nameof(OwnerCrest), nameof(PlayerOwned), nameof(Vacant));
            ViewModel.ForceTrailUpdate = true;
        }
        if (diff.HasChanged(nameof(BeingAttackedBy)))
        {
            ViewModel.WarDetails.ResetLocalDeclare(Id, forced: false);
            Announce(nameof(BeingAttackedBy), nameof(AttackerHouseNameKey), nameof(IsAttacked), nameof(PlayerAttacks));
            ViewModel.ForceTrailUpdate = true;
        }
        if (diff.HasChanged(nameof(DefendingPlatoons)))
            Announce(nameof(DefendingPlatoons), nameof(DefendersCounter));
        if (diff.HasChanged(nameof(AttackingPlatoons)))
            Announce(nameof(AttackingPlatoons), nameof(AttackersCounter));
        if (diff.HasChanged(nameof(Log)))
            Announce(nameof(Log));
        if (diff.HasChanged(nameof(ReconquerAt)))
            ReconquerAt = ViewModel.Now < castle.ReconquerAt ? castle.ReconquerAt : 0;
    }

    /// <summary>Announces what depends on names, icons and the map's data.</summary>
    public void AnnounceNames() =>
        Announce(nameof(NameKey), nameof(NameShortKey), nameof(Points), nameof(RequirementsKey), nameof(DefenderHouseNameKey), nameof(AttackerHouseNameKey),
            nameof(OwnerCrest), nameof(PlayerOwned), nameof(PlayerAttacks));

    private void Announce(params ReadOnlySpan<string> names)
    {
        foreach (var name in names)
            OnPropertyChanged(name);
    }
}
