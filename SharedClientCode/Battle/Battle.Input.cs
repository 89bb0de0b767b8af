using System.Runtime.InteropServices;

namespace Brindle.Battle;

/// <summary>The player's decisions, automatic play, and what may be picked.</summary>
public sealed partial class Battle
{
    /// <summary>A prompt for the player's pick is open.</summary>
    private bool waitingAbilityPick;

    /// <summary>The player is asked whether automatic play goes on.</summary>
    private bool waitingAutoPlay;

    /// <summary>The player skipped to the result: the loop no longer waits for the view.</summary>
    private bool skipping;

    private BattleAI? battleAI;

    public bool AutoPlay { get; private set; }

    public bool IsAutoPlay => AutoPlay;

    /// <summary>Takes a decision of the player and runs on as far as it leads.</summary>
    public void ReceivePacket(ClientBattlePacket? packet)
    {
        if (IsBattleFinished)
        {
            return;
        }

        switch (packet)
        {
            // A pick without an open prompt would cut short what the view still shows.
            case AbilityPickedPacket pick when waitingAbilityPick:
                ReceivePick(pick);
                break;

            case ConfirmAutoPlayPacket answer:
                AutoPlay &= answer.on;
                if (waitingAutoPlay && !AutoPlay && !ActiveTeamIsAI)
                {
                    PromptAbilityPick();
                }
                else if (waitingAutoPlay)
                {
                    LetComputerPick();
                }

                break;

            case AutoPlayPacket:
                AutoPlay = true;
                if (waitingAbilityPick)
                {
                    LetComputerPick();
                }

                break;

            case SkipBattlePacket:
                team1!.Ai = true;
                team2!.Ai = true;
                skipping = true;
                if (waitingAbilityPick || waitingAutoPlay)
                {
                    LetComputerPick();
                }

                break;
        }
    }

    public void PromptAbilityPick()
    {
        (waitingAbilityPick, waitingAutoPlay) = (true, false);
        var monster = ActiveMonster;
        var packet = new PromptAbilityPickPacket
        {
            bmi = monster.Id,
            spirit = monster.Spirit,
            teamSpirit = TeamForMonster(monster).Spirit,
        };
        foreach (var name in CollectionsMarshal.AsSpan(monster.Mi!.Monster!.ActiveSkills))
        {
            var ability = GetAbility(name);
            packet.tuCosts[name] = monster.ModifyTuAmount(ability.TUCost);
            if (!IsAbilityUsable(ability, out var errorKey))
            {
                packet.unusable[name] = errorKey!;
            }

            if (ability.RecommendCondition != null && RecommendedTargets(ability, monster) is { Count: > 0 } recommended)
            {
                packet.recommended[name] = recommended;
            }
        }

        AddPacket(packet);
    }

    public void ConfirmAutoPlay()
    {
        waitingAutoPlay = true;
        AddPacket(new ConfirmAutoPacket());
    }

    public bool IsAbilityUsable(string name, out string? errorKey)
    {
        errorKey = null;
        return name == Ability.PASS_ABILITY || IsAbilityUsable(GetAbility(name), out errorKey);
    }

    /// <summary>Whether the monster at the front can use an ability now, and the key of the text that explains why not.</summary>
    public bool IsAbilityUsable(Ability ability, out string? errorKey)
    {
        var monster = ActiveMonster;
        errorKey = null;
        if (monster.UseLimitExceeded(ability))
        {
            errorKey = "AbilityUsageLimitFailure";
        }
        else if (monster.Spirit < ability.SpiritCost)
        {
            errorKey = "NotEnoughSpiritFailure";
        }
        else if (TeamForMonster(monster).Spirit < ability.TeamSpiritCost)
        {
            errorKey = "NotEnoughTeamSpiritFailure";
        }
        else if (ability.UseCondition != null && !GetMonsterCondition(ability.UseCondition).IsConditionMet(monster, this))
        {
            errorKey = ability.UseCondition + "Failure";
        }

        return errorKey == null;
    }

    /// <summary>Returns the delay of a pass: the monster's next turn comes right after the first enemy's.</summary>
    public int TUToAddForSkip()
    {
        var delay = 0;
        foreach (var enemy in EnemyTeamForMonster(ActiveMonster).Field)
        {
            var afterEnemy = TuForMonster(enemy) + 1;
            delay = delay == 0 ? afterEnemy : Math.Min(delay, afterEnemy);
        }

        return delay;
    }

    public AbilityPickedPacket ResolveAiForActive() => (battleAI ??= new BattleAI(this)).Pick(ActiveMonster);

    private void ReceivePick(AbilityPickedPacket pick)
    {
        if (!IsAbilityUsable(pick.ability, out var errorKey))
        {
            AddPacket(new AbilityPickError { key = errorKey });
            return;
        }

        waitingAbilityPick = false;
        currentStep = pick.ability == Ability.PASS_ABILITY
            ? new MonsterSkipTurnStep(this, TUToAddForSkip(), true)
            : new MonsterTurnStep(this, pick);
        ProcessBattleSteps();
    }

    private void LetComputerPick()
    {
        waitingAbilityPick = waitingAutoPlay = false;
        currentStep = new MonsterTurnStep(this);
        ProcessBattleSteps();
    }

    private List<int> RecommendedTargets(Ability ability, BattleMonsterInstance monster)
    {
        var condition = GetMonsterCondition(ability.RecommendCondition!);
        var recommended = new List<int>();
        foreach (var target in GetTargeting(ability.Targeting).PossibleTargets(monster, this))
        {
            if (condition.IsConditionMet(target, this))
            {
                recommended.Add(target.Id);
            }
        }

        return recommended;
    }
}
