/*
 * Lets a story switch a glitch on and off for an actor, and brings it back when a snapshot is
 * read. OnInitialized registers RunCommand for the command key and gives the replay recorder the
 * means to write and read the flickers. RunCommand changes two things together: the DigitalGlitch
 * below the actor and the record of it in flickers. ReadSnapshot goes the other way and makes the
 * components match the records, so a new setting has to go through both.
 */
using Nightlore.Engine;

namespace Nightlore;

/// <summary><c>DIGITAL_GLITCH Wes intensity=0.6</c> makes an actor flicker like a bad film, <c>DIGITAL_GLITCH Wes CLEAR</c> ends it.</summary>
public sealed class NLSceneCommandKey : StoryCommandKeyBase, IStoryCommandAlias
{
    public const string COMMAND_NAME = "NL_SCENE";
    public const string DIGITAL_GLITCH = nameof(DIGITAL_GLITCH);
    public const string CLEAR = nameof(CLEAR);

    public override string CommandName => COMMAND_NAME;
    public override string[] Aliases { get; } = [DIGITAL_GLITCH];

    /// <summary>
    /// RunCommand parses these same words, so a new one belongs in both places.
    /// </summary>
    public override string WordsBehind(DialogueCommand command) => "* CLEAR intensity= negative_color_intensity= update_interval=";
}

/// <summary>The game's own commands for the stage, beside those of every story.</summary>
[Requires(typeof(DialogueScenePlaybackController))]
public sealed class NLDialogueScenePlaybackController : DialoguePlaybackBase
{
    /// <summary>
    /// Holds one record at most for each name, since RunCommand drops the old one before it adds
    /// another.
    /// </summary>
    private readonly PlaybackValue<Flicker[]> flickers = new("glitches", []);

    private sealed record Flicker(string Actor, float Intensity, float NegativeColorIntensity, float UpdateInterval);

    private DialogueScenePlaybackController Stage => GetComponent<DialogueScenePlaybackController>()!;

    /// <summary>
    /// A glitch that is there already is returned, so a second command changes it instead of laying
    /// another on top.
    /// </summary>
    public static DigitalGlitch AddDigitalGlitch(DialogueActor actor) =>
        FindDigitalGlitch(actor) ?? new SceneObject(nameof(DigitalGlitch), actor.Transform).AddComponent<DigitalGlitch>();

    /// <summary>
    /// Removes the whole child object that AddDigitalGlitch made, not just its component.
    /// </summary>
    public static void ClearDigitalGlitch(DialogueActor actor) => FindDigitalGlitch(actor)?.SceneObject.DestroyNow();

    protected override void OnInitialized()
    {
        base.OnInitialized();
        Presenter!.AddCommandHandler(new PlaybackCommandHandlerAction(Presenter.CreateCommandKey<NLSceneCommandKey>(), RunCommand));
        Presenter.CreateReplayRecorderHandler(nameof(NLDialogueScenePlaybackController), SceneObject, x => flickers.Write(x), ReadSnapshot);
    }

    private static DigitalGlitch? FindDigitalGlitch(DialogueActor actor) => actor.SceneObject.GetComponentsInChildren<DigitalGlitch>().FirstOrDefault();

    /// <summary>Does nothing for an actor who isn't on stage.</summary>
    private void RunCommand(IRunDialogueCommandContext context)
    {
        // Set before the checks, so a command without a name or for an absent actor counts as done
        // too.
        context.Success = true;
        var command = context.Command;
        if (!command.EqualsAliasName(NLSceneCommandKey.DIGITAL_GLITCH) || command.ValueAt(0) is not { } name
            || !Stage.Cast.TryGetActor<DialogueActor>(name, out var actor))
        {
            return;
        }
        var others = flickers.Value.Where(x => x.Actor != name);
        if (command.ContainsKV(NLSceneCommandKey.CLEAR))
        {
            ClearDigitalGlitch(actor!);
            flickers.Value = [.. others];
            return;
        }
        var glitch = AddDigitalGlitch(actor!);
        // A word that is left out keeps the present value: after intensity=0.6, a command with
        // only update_interval=0.5 leaves the intensity at 0.6.
        glitch.Intensity = command.ParseFloatForKey("intensity", glitch.Intensity);
        glitch.NegativeColorIntensity = command.ParseFloatForKey("negative_color_intensity", glitch.NegativeColorIntensity);
        glitch.UpdateInterval = command.ParseFloatForKey("update_interval", glitch.UpdateInterval);
        // Read back from the component, so the record holds the limited values: intensity=3 is
        // kept as 1.
        flickers.Value = [.. others, new(name, glitch.Intensity, glitch.NegativeColorIntensity, glitch.UpdateInterval)];
    }

    private void ReadSnapshot(SnapshotReaderScope reader)
    {
        flickers.Read(reader);
        // Goes through the actors in the cast, not the records, so that a glitch without a record
        // is removed as well. A record whose actor isn't there has no effect.
        foreach (var actor in Stage.Cast.Actors)
        {
            if (Array.Find(flickers.Value, x => x.Actor == actor.ActorKeyName) is not { } flicker)
            {
                ClearDigitalGlitch(actor);
                continue;
            }
            var glitch = AddDigitalGlitch(actor);
            (glitch.Intensity, glitch.NegativeColorIntensity, glitch.UpdateInterval) = (flicker.Intensity,
                flicker.NegativeColorIntensity, flicker.UpdateInterval);
        }
    }
}
