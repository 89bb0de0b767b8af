using Brindle.Battle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The server has decided every fight; here each is acted out before the screen goes on, and newer ones wait for their turn.</summary>
public sealed partial class WarCastleDetailsViewModel
{
    private const float SecondsOfNews = 5;

    private readonly Queue<WarBattleState> coming = [];
    private readonly CancellationTokenSource closed = new();
    private WarBattlefield field = null!;
    private WarBattleState? shown;
    private bool isPlaying;

    /// <summary>Large castles are in a hurry.</summary>
    private float Speed => CastleDetails!.Points > 1 ? 1.25f : 1;

    public void Play(WarBattleState state)
    {
        if (!state.LooksLike(coming.LastOrDefault() ?? shown))
            coming.Enqueue(state);
        if (isPlaying)
            return;
        // Names and pictures may have come since.
        if (coming.Count == 0)
            Show(shown!, atOnce: true);
        else
            PlayAsync().Forget();
    }

    private async Task PlayAsync()
    {
        isPlaying = true;
        try
        {
            while (coming.TryDequeue(out var next))
            {
                var last = shown;
                shown = next;
                if (last is not null && next.Battle is not null && !next.HasFightOf(last))
                    await FightAsync(next);
                Show(next, atOnce: last is null);
                if (last is not null && next.News is not null && !CastleDetails!.HasProtectionTime)
                    HideNewsAsync(next).Forget();
            }
        }
        catch (OperationCanceledException)
        {
            // Whoever left doesn't want to see the rest.
        }
        finally
        {
            isPlaying = false;
        }
    }

    private Task FightAsync(WarBattleState state)
    {
        (Attacker, Defender) = (SideOf(state, attacks: true, isFighting: true), SideOf(state, attacks: false, isFighting: true));
        ShowSides();
        field.Arrange(state.TeamsOf(attackers: true, beforeFight: true), state.TeamsOf(attackers: false, beforeFight: true), FigureOf, atOnce: false);
        var won = state.Battle!.AttackerWon;
        return field.FightAsync(state.FighterOf(won), state.FighterOf(!won), Speed, () => Complain(state.FighterOf(!won)), closed.Token);
    }

    private void Show(WarBattleState state, bool atOnce)
    {
        (Attacker, Defender) = (SideOf(state, attacks: true, isFighting: false), SideOf(state, attacks: false, isFighting: false));
        ShowSides();
        field.Arrange(state.Attackers, state.Defenders, FigureOf, atOnce);
        Log = [.. state.Log.Select(x => WarLogLine.Of(x, war))];
        IsQuiet = Log.Count == 0;
        News = state.News is { } news && (CastleDetails!.HasProtectionTime || !atOnce) ? [WarLogLine.Of(news, war)] : [];
        HasNews = News.Count > 0;
    }

    private void ShowSides()
    {
        (IsAttacked, IsHeld) = (Attacker is not null, Defender is not null);
        var (attack, defence) = (Attacker?.Power ?? 0, Defender?.Power ?? 0);
        Balance = attack + defence == 0 ? 0.5f : attack / (float)(attack + defence);
    }

    private async Task HideNewsAsync(WarBattleState of)
    {
        await Wait.Seconds(SecondsOfNews, closed.Token);
        if (shown == of)
            HasNews = false;
    }

    private WarSide? SideOf(WarBattleState state, bool attacks, bool isFighting)
    {
        var fighter = state.FighterOf(attacks);
        var house = isFighting ? war.GetGidOfPlatoon(fighter) : attacks ? state.AttackingHouse : state.DefendingHouse;
        if (war.GetGuildDetails(house) is not { } guild)
            return null;
        var teams = state.TeamsOf(attacks, isFighting);
        // After a conquest another house stands here than that of the last fighter.
        var hasFought = fighter is not null && war.GetGidOfPlatoon(fighter) == house;
        var first = hasFought ? fighter : teams.FirstOrDefault();
        var summary = war.GetPlatoonClientSummary(first);
        return new(
            war.GetGuildName(house, includeServer: true) ?? guild.Name, guild.Icon, war.GetUserOfPlatoon(first)?.Name ?? "", summary?.TotalPower ?? 0,
            first is null ? "WarSideEmpty" : isFighting ? "WarSideFights" : !hasFought ? "WarSideNext" : state.HasWon(attacks) ? "WarSideWon" : "WarSideBeaten",
            [.. (summary?.Mobs ?? []).Select(monsters.Get).OfType<Monster>()], teams.Count(x => x != first));
    }

    private string? FigureOf(string team) => war.GetPlatoonClientSummary(team) is { Mobs: { } mobs, BestMob: var best } ? mobs.ElementAtOrDefault(best) : null;

    private void Complain(string? team)
    {
        if (!IsViewBackgrounded && team is not null && FigureOf(team) is { } name && monsters.Get(name)?.SystemVoiceName is { Length: > 0 } voice)
            chibis.PlayRandomVoiceForTimingAsync(voice, ChibiVoiceTiming.BattleHurt, this, stopExistingVoices: false).Forget();
    }
}
