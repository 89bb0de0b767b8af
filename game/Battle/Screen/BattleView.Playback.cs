/*
 * Plays a battle as a coroutine: PlayPackets takes the next packet, Play guards it against
 * exceptions, and ProcessPacket sends it by type to the update, queue, attack, effect or pick
 * handling. After a packet it waits for its delay, then for fighters, turn queue and animations to
 * come to rest; once no packet is left, it tells the engine it is ready and waits for more. The
 * screen's buttons change the pause, skip and speed fields between frames, so the waits read them
 * anew. An attack needs its attacker in stage.Monsters already.
 */
using System.Collections;
using Brindle.Battle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>One packet after another.</summary>
public sealed partial class BattleView
{
    /// <summary>After so many frames without a packet, the engine is notified again: its question may have come while something still moved.</summary>
    private const int FramesUntilReminder = 13;

    private readonly Volley volley = new();
    /// <summary>
    /// Set by the first attack and cleared by ResetView. Until then, unknown reinforcements belong
    /// to the starting line-up and aren't announced as newcomers.
    /// </summary>
    private bool hasAttacked;

    protected override void OnUpdate()
    {
        base.OnUpdate();
        if (!paused && !ViewModel.IsPicking && Outcome is null)
            Host.Part<Display>().TellPlaying();
    }

    private IEnumerator PlayPackets()
    {
        while (true)
        {
            while (HasPending)
            {
                var packet = TakePacket();
                // Recorded before the skip check below, so packets that are skipped on screen
                // still get into the recording.
                if (!replay)
                    ViewModel.AddPacketToReplayStream(packet);
                // Updates and queue changes may fill the stage during the opening; hits, effects
                // and prompts wait until it is over.
                while (!OpeningComplete && packet is (MonsterAttackPacket or PromptAbilityPickPacket or EffectBattlePacket))
                    yield return null;
                while (paused)
                    yield return null;
                // Skipped packets are taken but not shown, one after another without a frame
                // between them, until the one with the result arrives.
                if (skipping && packet is not BattleFinishedPacket)
                    continue;
                // A recording is never at rest before its end.
                if (streamingReplay)
                    TakeOverSpeed();

                Play(packet);
                if (packet is BattleFinishedPacket)
                    yield break;
                // The delay shrinks with the speed: 2 at fourfold speed counts down from 0.5. A
                // pause subtracts 0 per frame and so keeps the rest of the delay, while skipping
                // ends the wait at once.
                for (var left = packet.delay / battleSpeed; left > 0 && !skipping; left -= paused ? 0 : Host.Time.Delta)
                    yield return null;
                while (IsBusy && !skipping)
                    yield return null;
            }

            while ((paused || runningAnimations.Count > 0) && !skipping)
                yield return null;
            if (!TellReady())
                yield break;
            TakeOverSpeed();
            for (var frames = 0; !HasPending && frames < FramesUntilReminder; frames++)
                yield return null;
        }
    }

    /// <summary>
    /// A speed the player picks stays pending until playback gets here, so a packet's movements
    /// aren't changed halfway. A live battle gets here only when its queue has run empty, a
    /// recorded one before each packet shown.
    /// </summary>
    private void TakeOverSpeed()
    {
        if (pendingBattleSpeed != battleSpeed)
            ApplySpeedChange(pendingBattleSpeed);
    }

    private bool IsBusy => transitioningMonsters > 0 || turnQueue.IsAnimating || runningAnimations.Count > 0;

    /// <summary>
    /// Needs HasPending to be true. A recording keeps its packets and only moves the index, which
    /// lets ReplayBack return to them; otherwise the packet leaves the list.
    /// </summary>
    private RemoteBattlePacket TakePacket()
    {
        if (streamingReplay)
            return pendingPackets[streamIndex++];
        var packet = pendingPackets[0];
        pendingPackets.RemoveAt(0);
        return packet;
    }

    /// <summary>
    /// False means the engine threw and the screen is closing, so playback must end. With no
    /// listener it still counts as told.
    /// </summary>
    private bool TellReady()
    {
        try
        {
            NotifyReady?.Invoke();
            return true;
        }
        catch (Exception e)
        {
            GiveUp(e);
            return false;
        }
    }

    /// <summary>Shows a packet, or skips it if it can't be shown: the battle is decided, and its result stays the same.</summary>
    private void Play(RemoteBattlePacket packet)
    {
        try
        {
            ProcessPacket(packet);
        }
        catch (Exception e)
        {
            Log.Exception(e, $"Showing a {packet.GetType().Name}");
        }
    }

    public void ProcessPacket(RemoteBattlePacket packet)
    {
        var goesOn = volley.GoesOn(packet);
        // The packet itself has already been taken, so the search begins with the one after it, in
        // a recording as in a live battle. Effect packets leave the light as the packet before
        // them set it.
        if (packet is not EffectBattlePacket)
            stage.KeepsLight = packet is MonsterAttackPacket hit && Volley.IsFollowed(hit, streamingReplay ? pendingPackets.Skip(streamIndex) : pendingPackets);
        switch (packet)
        {
            case BattleUpdatePacket update:
                UpdateBattle(update);
                break;
            case BattleQueueChangePacket change:
                ShowQueue(change.queue, change.jumpers);
                break;
            case MonsterAttackPacket attack:
                Attack(attack, goesOn);
                break;
            case EffectBattlePacket effects:
                stage.PlayEffects(effects, effects.effects, ViewModel);
                break;
            // In a fight that is watched again, everybody has picked.
            case PromptAbilityPickPacket prompt when !replay:
                AskForPick(prompt);
                break;
            case AbilityPickError error:
                RefusePick(error);
                break;
            case ConfirmAutoPacket:
                CheckAutoPlay();
                break;
            case BattleFinishedPacket finished:
                EndPick();
                if (skipping)
                    stage.EndEffects();
                // Set before the result is shown: with an Outcome, inspecting, going back and the
                // question before skipping are off.
                Outcome = finished;
                ViewModel.DoFinishBattle(this, finished.winner, ResetViewAndStartBattle);
                break;
        }
    }

    private void UpdateBattle(BattleUpdatePacket update)
    {
        // After the swap, "one" is the player's side if the second team is theirs, and it gets the
        // right slots.
        var (one, two) = (BattleTeam.FromData(update.team1), BattleTeam.FromData(update.team2));
        if (ViewModel.IsOwn(two))
            (one, two) = (two, one);
        // Has to come before SetTeams, as newcomers are those the stage doesn't know yet. One
        // update announces one newcomer at most, looking at "one" first.
        if (hasAttacked && FindNewcomer(one) is { } friend)
            ViewModel.TellNewcomer(friend, ViewModel.IsOwn(one));
        else if (hasAttacked && FindNewcomer(two) is { } foe)
            ViewModel.TellNewcomer(foe, isOwn: false);
        stage.SetTeams(one, two);
        (ViewModel.Team1ReinforcementsCount, ViewModel.Team2ReinforcementsCount) = (one.Reinforcements.Count, two.Reinforcements.Count);
        (ViewModel.Team1Spirit, ViewModel.Team2Spirit) = (one.Spirit, two.Spirit);
        UpdateSlots(one, stage.RightSlots, isRight: true);
        UpdateSlots(two, stage.LeftSlots, isRight: false);
        ShowQueue(update.queue, update.queueJumpers);
    }

    private Monster? FindNewcomer(BattleTeam team) => team.Reinforcements.Find(x => !stage.Monsters.ContainsKey(x.Id))?.Mi?.Monster;

    private void ShowQueue(SortedList<int, int> queue, List<int> jumpers)
    {
        turnQueue.UpdateQueueDisplay(stage.Monsters, queue, jumpers, stage.Team1?.ActiveMonsters ?? [], battleSpeed);
        // The fighter under the queue's first key is next. With an empty queue this is null, which
        // matches no slot, so every indicator goes out.
        var next = queue.Count > 0 ? stage.SlotForMonster(queue.GetValueAtIndex(0)) : null;
        foreach (var slot in Slots)
            slot.TurnIndicator?.SetActive(slot == next);
    }

    private void UpdateSlots(BattleTeam team, IReadOnlyList<BattleCharacterSlot> slots, bool isRight)
    {
        if (team.ActiveMonsters.Count > slots.Count)
            Log.Error($"{team.ActiveMonsters.Count} fighters stand in a row of {slots.Count}: the last ones can't be seen.");
        // A fighter's place in the list is its slot. With four fighters and three slots, the first
        // three are shown and the error above is logged.
        for (var i = 0; i < Math.Min(team.ActiveMonsters.Count, slots.Count); i++)
        {
            var (slot, monster) = (slots[i], team.ActiveMonsters[i]);
            if (slot.SlotIsMonster(monster))
                slot.UpdateSlot(monster, ViewModel);
            else
                Replace(slot, monster, isRight);
        }
    }

    /// <summary>
    /// Counts as a transition until the incoming fighter has arrived, which holds back the next
    /// packet. The run number is kept because ResetView sets the count to 0: a late callback of the
    /// former run would otherwise bring it to -1, or add an old fighter to the new battle.
    /// </summary>
    private void Replace(BattleCharacterSlot slot, BattleMonsterInstance? incoming, bool isRight)
    {
        var (current, leaving) = (run, slot.Bmi);
        transitioningMonsters++;
        if (leaving is { Hp: < 1, Mi.Monster: { CharacterName.Length: > 0, SystemVoiceName: { } voice } })
            chibiService.PlayRandomVoiceForTimingAsync(voice, ChibiVoiceTiming.BattleDead, ViewModel, stopExistingVoices: false).Forget();
        if (isRight && leaving is { Hp: < 1, Mi.Monster: { } fallen } && incoming?.Mi?.Monster is { } substitute)
            ViewModel.TellSubstitute(substitute, fallen);
        slot.RemoveMonsterInSlot(isRight, () =>
        {
            if (current == run)
                slot.AddMonsterToSlot(incoming, battleSpeed, ViewModel, isRight, End);
        }, battleSpeed);

        void End()
        {
            if (current == run)
                transitioningMonsters--;
        }
    }

    /// <param name="goesOn">A further hit of the same ability, whose great picture has been seen.</param>
    private void Attack(MonsterAttackPacket attack, bool goesOn)
    {
        EndPick();
        // Thrown before anything of the attack is shown; Play logs it and goes on with the next
        // packet.
        var attacker = stage.Monsters.GetValueOrDefault(attack.bmi) ?? throw new KeyNotFoundException($"Nobody has been told of fighter {attack.bmi}.");
        hasAttacked = true;
        var ability = attack.abilityName is null ? null : abilities.Get(attack.abilityName);
        // The battle may send what an ability has cost only after the next turn.
        var spirit = Math.Max(0, attacker.Spirit - (ability?.SpiritCost ?? 0));
        skillDisplay.UpdateSpirit(spirit);
        if (stage.Team1 is { } own && own.ActiveMonsters.Contains(attacker))
            ViewModel.Team1Spirit = Math.Max(0, own.Spirit - (ability?.TeamSpiritCost ?? 0));
        if (ability is { HideBattleDescription: false })
        {
            // Without guards the pair is (-1, -1) rather than the plain default (0, 0), which
            // would look up fighter 0.
            var (guard, friend) = attack.guards.FirstOrDefault((-1, -1));
            skillDisplay.SetActiveAbility(attacker, ability, stage.Monsters.GetValueOrDefault(guard)?.Mi?.Monster,
                stage.Monsters.GetValueOrDefault(friend)?.Mi?.Monster);
        }
        foreach (var (guard, friend) in attack.guards)
        {
            if (stage.SlotForMonster(guard) is { } before && stage.SlotForMonster(friend) is { } behind)
                stage.ShowGuard(attack, before, behind, ViewModel);
        }
        // Targets that were hit all the same show numbers instead.
        foreach (var spared in attack.missed.Where(x => !attack.abilityEffects.Exists(y => y.target == x)))
            stage.ShowMiss(spared, ViewModel);
        if (attack.abilityEffects.Count > 0)
            stage.PlayEffects(attack, attack.abilityEffects, ViewModel, goesOn: goesOn);

        if (stage.SlotForMonster(attacker) is not { } slot)
        {
            // Normally the end of the attack movement clears the ability. An attacker without a
            // slot makes no movement, so it is cleared here.
            skillDisplay.ClearActiveAbility();
            return;
        }
        slot.ShowSpirit(spirit);
        // Any missing link, from the ability's name to its animation key, leaves config null: the
        // attacker still moves, but with no animation of its own and without being filmed.
        var config = attack.abilityName is { } name && attacker.Mi?.Monster?.ActiveSkillAnimations?.GetValueOrDefault(name) is { } key
            ? animationConfigs.Get(key) : null;
        var animation = config?.BattleAnimation is { } chain ? battleAnimations.Get(chain) : null;
        slot.DoAttackMovement(animation, battleSpeed, ViewModel, skillDisplay.ClearActiveAbility, goesOn);
        slot.TurnIndicator?.SetActive(false);
        // Further hits of the same ability aren't filmed again. Targets without a slot are left
        // out.
        if (config is not null && !goesOn)
            stage.Film(config, slot, [.. attack.targets.Select(stage.SlotForMonster).OfType<BattleCharacterSlot>()]);
    }
}
