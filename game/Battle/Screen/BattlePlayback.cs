/*
 * Lets story commands wait for and pause two screens: the one that confirms a fight, and the fight
 * itself. For each, a key names the commands, and a playback beside the screen's view creates the
 * handler. RunCommand then either hands back a routine that waits, or acts at once and leaves the
 * routine null. Pausing goes through BattlePlayback, which remembers it for the moment it is
 * disconnected.
 */
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// Before a fight: <c>WAIT_FOR_BATTLE_READY JumpOnError=Node</c> waits for both sides, <c>CHECK_PLATOON_EMPTY JumpOnEmpty=Node</c> checks for an empty line-up.
/// </summary>
public sealed class BattleConfirmationCommandKey : StoryCommandKeyBase, IStoryCommandAlias
{
    public const string COMMAND_NAME = "BattleConfirmation";
    /// <summary>
    /// The command's text is the constant's own name, so renaming the constant breaks scripts that
    /// use it.
    /// </summary>
    public const string WAIT_FOR_BATTLE_READY = nameof(WAIT_FOR_BATTLE_READY);
    public const string CHECK_PLATOON_EMPTY = nameof(CHECK_PLATOON_EMPTY);

    public override string CommandName => COMMAND_NAME;
    public override string[] Aliases { get; } = [WAIT_FOR_BATTLE_READY, CHECK_PLATOON_EMPTY];
}

[Requires(typeof(BattleConfirmationView))]
public sealed class BattleConfirmationPlayback : TutorialScreenPlayback<BattleConfirmationCommandKey>
{
    protected override IPlaybackCommandHandler CreateHandler(BattleConfirmationCommandKey key) =>
        new BattleConfirmationHandler(key, GetComponent<BattleConfirmationView>()!);
}

public sealed class BattleConfirmationHandler(BattleConfirmationCommandKey key, BattleConfirmationView view) : TutorialScreenHandler(key, view)
{
    public override bool RunCommand(DialogueCommand command, out Routine? routine)
    {
        // The constants are upper case, so the alias is raised to match them. The first function
        // tells when the wait is over, the second which jump follows: a fight that can't start
        // gives JumpOnError, one that can gives null. An unknown alias gets no routine, yet counts
        // as run.
        routine = command.Alias.ToUpperInvariant() switch
        {
            BattleConfirmationCommandKey.WAIT_FOR_BATTLE_READY => Ask(command, () => !view.IsInitializing, () => view.CanStartBattle ? null : JumpOnError),
            BattleConfirmationCommandKey.CHECK_PLATOON_EMPTY => Ask(command, () => view.IsInitialized, () => view.HasPlatoons ? JumpIfComplete : "JumpOnEmpty"),
            _ => null,
        };
        return true;
    }
}

/// <summary>In a fight: <c>PAUSE_BATTLE</c>, <c>RESUME_BATTLE</c>, and <c>WAIT_BATTLE_INTRO</c> until the opening is over.</summary>
public sealed class BattleCommandKey : StoryCommandKeyBase, IStoryCommandAlias
{
    public const string COMMAND_NAME = "BATTLE_COMMAND";
    public const string PAUSE_BATTLE = nameof(PAUSE_BATTLE);
    public const string RESUME_BATTLE = nameof(RESUME_BATTLE);
    public const string WAIT_BATTLE_INTRO = nameof(WAIT_BATTLE_INTRO);

    public override string CommandName => COMMAND_NAME;
    public override string[] Aliases { get; } = [PAUSE_BATTLE, RESUME_BATTLE, WAIT_BATTLE_INTRO];
}

[Requires(typeof(BattleView))]
public sealed class BattlePlayback : TutorialScreenPlayback<BattleCommandKey>
{
    /// <summary>
    /// True from Pause(true) until Pause(false). A pause that didn't come through here isn't ended
    /// by OnDisconnected.
    /// </summary>
    private bool isPausing;

    private BattleView View => GetComponent<BattleView>()!;

    public void Pause(bool on)
    {
        isPausing = on;
        if (on)
            View.DoPause();
        else
            View.DoResume();
    }

    protected override IPlaybackCommandHandler CreateHandler(BattleCommandKey key) => new BattleCommandHandler(key, View, this);

    /// <summary>Ends the pause of a tutorial that is left.</summary>
    protected override void OnDisconnected()
    {
        base.OnDisconnected();
        // Pause looks up the view through this component, so a destroyed one is left alone.
        if (isPausing && !IsDestroyed)
            Pause(false);
    }
}

public sealed class BattleCommandHandler(BattleCommandKey key, BattleView battleView, BattlePlayback playback) : TutorialScreenHandler(key, battleView)
{
    public override bool RunCommand(DialogueCommand command, out Routine? routine)
    {
        routine = command.EqualsAliasName(BattleCommandKey.WAIT_BATTLE_INTRO) ? WaitFor(() => battleView.OpeningComplete) : null;
        // These two take effect before the method returns. The alias is compared again for the
        // direction: PAUSE_BATTLE passes true, RESUME_BATTLE false.
        if (command.EqualsAliasName(BattleCommandKey.PAUSE_BATTLE) || command.EqualsAliasName(BattleCommandKey.RESUME_BATTLE))
            playback.Pause(command.EqualsAliasName(BattleCommandKey.PAUSE_BATTLE));
        return true;
    }
}
