using System.Reflection;
using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.Input;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

[DefaultListElement(typeof(ArenaReplayListElement))]
public sealed class ArenaReplayContentProvider : ListContentProviderAsync<ArenaReplayModel>;

/// <summary>A past fight: both sides as they were recorded, and as "my" and "opponent" side.</summary>
public class ReplayListElement : ListElementT<ArenaReplayModel>
{
    /// <summary>All of them follow from the item.</summary>
    private static readonly string[] derived =
        [.. typeof(ReplayListElement).GetProperties(BindingFlags.Public | BindingFlags.Instance | BindingFlags.DeclaredOnly).Select(static x => x.Name)];

    [Authored] private PropertyBindingReference<IRelayCommand<ArenaReplayModel>> m_ReplayBinding = new("");
    [Inject] private PlayerProfile player = null!;
    [Inject] private IModelMultiContainerProvider modelProvider = null!;
    [Inject] private IPopupFactory popups = null!;
    [Inject] private JsonInvalidationService content = null!;

    private ReplayDesc? Replay => Item?.Replay;
    private ServerBattleConfig? Config => Replay?.Config;

    public bool IsP1Winner => Config is not null && Item!.Winner == Config.P1;
    public bool IsP2Winner => Config is not null && Item!.Winner == Config.P2;
    public bool IsMyWin => Item is not null && Item.Winner == MyUid;

    /// <summary>The first side is the one that came.</summary>
    public bool IsMyAttack => Config is not null && Config.P1 == MyUid;
    public bool IsTheirAttack => Config is not null && !IsMyAttack;
    public long P1Power => PowerOr(Config?.P1TPower, Config?.P1Name);
    public long P2Power => PowerOr(Config?.P2TPower, Config?.P2Name);
    public int P1WarWins => Config?.Team1WarWins ?? 0;
    public int P2WarWins => Config?.Team2WarWins ?? 0;
    public int P1WarKills => Replay?.T1WarKills ?? 0;
    public int P2WarKills => Replay?.T2WarKills ?? 0;
    public bool HasP1WarKills => P1WarKills > 0;
    public bool HasP2WarKills => P2WarKills > 0;
    public string P1Name => Config?.P1Name ?? "";
    public string P2Name => Config?.P2Name ?? "";
    public string P1GuildName => Config?.P1GuildName ?? "";
    public string P2GuildName => Config?.P2GuildName ?? "";
    public long Utx => Replay?.Utx ?? 0;

    /// <summary>With other catalogues than then, the fight could end otherwise than it did.</summary>
    public bool CanWatch => Replay is { } replay && replay.Catalogues == content.BattleEdition;

    /// <summary>Each win of a night costs a team some of its strength.</summary>
    public bool IsP1Tired => P1WarWins > 0;
    public bool IsP2Tired => P2WarWins > 0;
    public float P1DebuffPercent => ReplayDesc.DebuffPercentage(P1WarWins);
    public float P2DebuffPercent => ReplayDesc.DebuffPercentage(P2WarWins);
    public List<MonsterInstance>? P1Mobs => ReplayDescExtension.GetMobs(Config?.P1Mobs, modelProvider);
    public List<MonsterInstance>? P2Mobs => ReplayDescExtension.GetMobs(Config?.P2Mobs, modelProvider);

    public string? MyUid => Replay?.GetUid(player, other: false);
    public string? MyName => Replay?.GetName(player, other: false);
    public string? MyFavorite => Replay?.GetFavorite(player, other: false);
    public string? MyGuildName => Replay?.GetGuildName(player, other: false);
    public string? MyMessage => Replay?.GetMessage(player, other: false);
    public List<MonsterInstance>? MyMobs => Replay?.GetMobs(player, other: false, modelProvider);
    public long MyTPower => Replay?.GetTPower(player, other: false) ?? 0;

    public string? OpponentUid => Replay?.GetUid(player, other: true);
    public string? OpponentName => Replay?.GetName(player, other: true);
    public string? OpponentFavorite => Replay?.GetFavorite(player, other: true);
    public string? OpponentGuildName => Replay?.GetGuildName(player, other: true);
    public string? OpponentMessage => Replay?.GetMessage(player, other: true);
    public List<MonsterInstance>? OpponentMobs => Replay?.GetMobs(player, other: true, modelProvider);
    public int OpponentRank => Replay?.GetValue(player, other: true, static x => x.Team1Rank, static x => x.Team2Rank) ?? 0;
    public RelationshipBuffs? OpponentStatBuffs => Replay?.GetValue(player, other: true, static x => x.Team1StatBuffs, static x => x.Team2StatBuffs);
    public float OpponentCampusStatBonus => Replay?.GetValue(player, other: true, static x => x.Team1CampusStatBonus, static x => x.Team2CampusStatBonus) ?? 0;
    public long OpponentTPower => PowerOr(Replay?.GetTPower(player, other: true), OpponentName);
    public string OpponentFavoriteIconAddress => $"Thumbnails/{OpponentFavorite ?? "Hero01"}.png[Square]";

    public override void OnUpdated()
    {
        base.OnUpdated();
        foreach (var property in derived)
            OnPropertyChanged(property);
    }

    [Wired]
    public void DoReplay()
    {
        if (m_ReplayBinding.GetValueNoBinding(this) is { } command && command.CanExecute(Item))
            command.Execute(Item);
    }

    [Wired]
    public void ShowProfile() => NavigateUserProfile.NavigateAsync(OpponentUid, player, popups).Forget();

    private static long PowerOr(long? power, string? name) =>
        power is null ? 0 : power != 0 ? power.Value : (long)UntoldPower.Of(name ?? "");
}

/// <summary>A fight in the arena, marked as won or lost.</summary>
public sealed class ArenaReplayListElement : ReplayListElement
{
    [Authored] private SceneObject? winObject;
    [Authored] private SceneObject? loseObject;

    protected override void HandleAfterItemChanged(ArenaReplayModel? old, ArenaReplayModel? value)
    {
        if (value is null)
            return;
        winObject?.SetActive(IsMyWin);
        loseObject?.SetActive(!IsMyWin);
    }
}
