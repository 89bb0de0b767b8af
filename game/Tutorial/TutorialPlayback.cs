/*
 * Carries out the commands with which a tutorial story steers its overlay. The key classes hold
 * the names that scripts use, and TutorialPlayback registers a handler for each of them on the
 * presenter when it is initialized. Most handlers call TutorialEventView or change an object at
 * once; those that bring in the guide or the backdrop also hand back a routine that lasts until
 * the fades are over. TutorialActorCommandLoader collects the guide's skeleton under the same name
 * by which the running command looks it up later.
 */
using System.Collections;
using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary><c>INTERACTABLE false</c>: touches go through the overlay to the game.</summary>
public sealed class InteractionCommandKey : StoryCommandKeyBase
{
    public override string CommandName => "INTERACTABLE";

    public override string WordsBehind(DialogueCommand command) => "true false";
}

/// <summary><c>VISIBLE false</c>: the overlay can't be seen.</summary>
public sealed class VisibilityCommandKey : StoryCommandKeyBase
{
    public override string CommandName => "VISIBLE";

    public override string WordsBehind(DialogueCommand command) => "true false";
}

/// <summary><c>SET_ACTIVE Path/To/Object enable=false</c>, below the screen on top or the object that <c>parent</c> names.</summary>
public sealed class SetActiveCommandKey : StoryCommandKeyBase
{
    public override string CommandName => "SET_ACTIVE";

    /// <summary>
    /// These are the keys that SetActive reads. Without enable= the object is switched on.
    /// </summary>
    public override string WordsBehind(DialogueCommand command) => "* parent= enable=";
}

/// <summary><c>USE_ACTIVE_AUDIO_SCOPE</c> plays with the sound of the screen below, <c>RESET</c> no longer.</summary>
public sealed class TutorialAudioScopeKey : StoryCommandKeyBase
{
    public const string RESET = nameof(RESET);

    public override string CommandName => "USE_ACTIVE_AUDIO_SCOPE";
}

/// <summary>
/// <c>TUT_ACTOR Wes</c> brings the guide, <c>HIDE_TUT_ACTOR</c> lets the guide go. <c>ACTOR_POSITION Right</c> and <c>ACTOR_FLIP -1</c> say where and how
/// the guide stands, <c>DISPLAY_OFFSET_Y 200</c> moves guide and bubble up. <c>FULL_UI</c> puts the picture of <c>TUT_BACKGROUND</c> behind them,
/// <c>BOTTOM_UI</c> only darkens the lower part.
/// </summary>
public sealed class TutorialActorCommandKey : StoryCommandKeyBase, IStoryCommandAlias
{
    /// <summary>
    /// The word in the script is the constant's own name. SetActor compares it with the alias in
    /// upper case, so a constant with small letters in its name would never match.
    /// </summary>
    public const string HIDE_TUT_ACTOR = nameof(HIDE_TUT_ACTOR);
    public const string DISPLAY_OFFSET_Y = nameof(DISPLAY_OFFSET_Y);
    public const string RESET_OFFSET = nameof(RESET_OFFSET);
    public const string BOTTOM_UI = nameof(BOTTOM_UI);
    public const string FULL_UI = nameof(FULL_UI);
    public const string ACTOR_POSITION = nameof(ACTOR_POSITION);
    public const string ACTOR_FLIP = nameof(ACTOR_FLIP);

    public override string CommandName => "TUT_ACTOR";
    /// <summary>
    /// A new alias needs its own case in SetActor too, or it is handled like TUT_ACTOR.
    /// </summary>
    public override string[] Aliases { get; } = [HIDE_TUT_ACTOR, DISPLAY_OFFSET_Y, RESET_OFFSET, BOTTOM_UI, FULL_UI, ACTOR_POSITION, ACTOR_FLIP];

    /// <summary>
    /// Takes the first word without a key, so in "SHOW=false Wes" it is Wes. Loader and playback
    /// both ask here, which keeps the name for storing and the name for finding the same.
    /// </summary>
    public static bool TryGetAsset(DialogueCommand command, StoryEventResources resources, out string key, out string address) =>
        resources.TryGetAssetPathByKey(
            command.FindFirstValue(static x => !x.HasKey),
            StoryPresets.CreateFunc_GetPresetAddress(resources.StoryPresets.TutorialActors), out key, out address);
}

public sealed class TutorialActorCommandLoader(TutorialActorCommandKey key) : StoryCommandAssetProviderBase<TutorialActorCommandKey>(key)
{
    public override void CollectAsset(StoryEventResources resources, string node, DialogueCommand command, List<AssetInfo>? assetsCollected)
    {
        // The aliases share this key, but their words are no actors: the Right of ACTOR_POSITION
        // must not be looked up as a skeleton.
        if (command.EqualsAliasName(Key.CommandName) && TutorialActorCommandKey.TryGetAsset(command, resources, out var name, out var address))
            resources.AddAssetPath<Skeleton>(name, address, assetsCollected);
    }
}

/// <summary>Connects the overlay with the tutorial that it shows.</summary>
[Requires(typeof(TutorialEventView))]
public sealed class TutorialPlayback : DialoguePlaybackBase, IDialogueTutorialPlaybackBase
{
    /// <summary>The header of a story that is too short for a button to skip it.</summary>
    private const string HasNoSkip = nameof(HasNoSkip);

    private IPopupFactory popupFactory = null!;

    private TutorialEventView View => GetComponent<TutorialEventView>()!;

    [Inject]
    public void Construct(IPopupFactory popupFactory) => this.popupFactory = popupFactory;

    /// <summary>
    /// Needs a presenter that is already set and is an NLTutorialPresenter; the cast throws for
    /// another kind.
    /// </summary>
    protected override void OnInitialized()
    {
        Add<TutorialBackgroundCommandKey>(SetBackground);
        Add<InteractionCommandKey>(x => View.SetInteractable(x.ParseBoolAt(0)));
        Add<VisibilityCommandKey>(x => View.SetVisible(x.ParseBoolAt(0)));
        AddWaiting<TutorialActorCommandKey>(SetActor);
        Add<SetActiveCommandKey>(SetActive);
        Add<TutorialAudioScopeKey>(UseScope);
        var tutorial = (NLTutorialPresenter)Presenter!;
        // Only a HasNoSkip header that is true turns skipping off. Missing headers give null,
        // which is not true, so the story can be skipped.
        View.SetSkippable(tutorial.Headers?.GetBoolValue(HasNoSkip) != true);
        (tutorial.OnButtonHighlighted, tutorial.OnButtonHighlightedEnded) = (View.ShowPaw, View.HidePaw);
    }

    /// <summary>
    /// For commands that are done at once: they get no context and so can't set a routine to wait
    /// for.
    /// </summary>
    private void Add<KeyT>(Action<DialogueCommand> perform) where KeyT : StoryCommandKeyBase => AddWaiting<KeyT>(x => perform(x.Command));

    /// <summary>
    /// Success is set after the action has run, so an exception leaves it unset. An action that
    /// finds nothing to do still counts as a success.
    /// </summary>
    private void AddWaiting<KeyT>(Action<IRunDialogueCommandContext> perform) where KeyT : StoryCommandKeyBase =>
        Presenter!.AddCommandHandler(new PlaybackCommandHandlerAction(Presenter.CreateCommandKey<KeyT>(), x =>
        {
            perform(x);
            x.Success = true;
        }));

    private void SetBackground(DialogueCommand command)
    {
        // A command without a usable picture may give null here, and the view then turns its image
        // off. Opacity is full unless OPACITY= says otherwise.
        var sprite = Presenter!.CreateCommandKey<TutorialBackgroundCommandKey>().GetAsset(command, Resources);
        View.SetBackground(sprite, command.ParseFloatForKey("OPACITY", 1));
    }

    /// <summary>
    /// Cases that return let the story go on at once, even while the guide fades out after
    /// HIDE_TUT_ACTOR. Cases that break reach the routine at the end and hold the story until the
    /// view has settled.
    /// </summary>
    private void SetActor(IRunDialogueCommandContext context)
    {
        var command = context.Command;
        switch (command.Alias.ToUpperInvariant())
        {
            case TutorialActorCommandKey.HIDE_TUT_ACTOR:
                View.SetActorVisibility(false);
                return;
            case TutorialActorCommandKey.DISPLAY_OFFSET_Y:
                View.ActorOffsetY(command.ParseIntAt(0));
                return;
            case TutorialActorCommandKey.RESET_OFFSET:
                View.ActorOffsetY(0);
                return;
            case TutorialActorCommandKey.ACTOR_POSITION:
                // Right gives 345 and Left gives -345, measured from the bubble's middle. These
                // words are matched with their capitals; anything else falls to the number in
                // offset=.
                View.ActorOffsetX(command.ValueAt(0) switch
                {
                    "Right" => TutorialEventView.ActorAside,
                    "Left" => -TutorialEventView.ActorAside,
                    _ => command.ParseIntForKey("offset"),
                });
                return;
            case TutorialActorCommandKey.ACTOR_FLIP:
                // Without a number the guide looks the usual way. Only a number below 0 mirrors
                // it.
                View.FlipActor(command.ParseIntAt(0, 1));
                return;
            case TutorialActorCommandKey.BOTTOM_UI:
                View.BottomUI();
                break;
            // Takes back an earlier DISPLAY_OFFSET_Y, which BOTTOM_UI leaves as it is.
            case TutorialActorCommandKey.FULL_UI:
                View.FullScreenUI();
                View.ActorOffsetY(0);
                break;
            default:
                Introduce(command);
                break;
        }
        // The guide needs 0.2 seconds for a whole fade and the backdrop 0.3, so this takes about
        // 0.3 seconds when both begin at nothing, and ends at once when nothing has to fade.
        context.Routine = StartRoutine(WaitUntilSettled());
    }

    private void Introduce(DialogueCommand command)
    {
        // Backdrop and visibility come before the search for the skeleton, so they also take
        // effect when the command names no actor. The guide then keeps the skeleton it had.
        View.ShowBackground();
        View.SetActorVisibility(command.ParseBoolForKey("SHOW", true));
        if (!TutorialActorCommandKey.TryGetAsset(command, Resources, out var name, out _) || Resources.GetAssetOrDefault<Skeleton>(name) is not { } skeleton)
            return;
        // Without offset= the guide stays where an earlier command has put it.
        if (command.ContainsKey("offset"))
            View.ActorOffsetX(command.ParseIntForKey("offset"));
        View.SetActor(skeleton);
    }

    /// <summary>
    /// Looks again in each frame, because the view moves its fades on a little with every update.
    /// </summary>
    private IEnumerator WaitUntilSettled()
    {
        while (!View.IsSettled)
            yield return null;
    }

    private void SetActive(DialogueCommand command)
    {
        // A parent that can't be found gives null as well, and the search then starts at the
        // screen on top, as if no parent had been named.
        var root = command.ValueForKey("parent") is { } parent ? ((NLTutorialPresenter)Presenter!).FindObject(parent) : null;
        // The path starts below the root. When there is no root or nothing lies at that path, the
        // command changes nothing and the story goes on.
        if ((root ?? popupFactory.GetCurrentPopup().Live()?.SceneObject)?.Transform.Find(command.ValueAt(0) ?? "") is { } item)
            item.SceneObject.SetActive(command.ParseBoolForKey("enable", true));
    }

    private void UseScope(DialogueCommand command)
    {
        // A presenter without audio playback ignores the command. The command alone turns the
        // scope on, and with RESET behind it turns it off.
        if (Presenter!.GetPlaybackView<AudioPlaybackController>() is { } audio)
            audio.UseActiveScope = !command.ContainsKV(TutorialAudioScopeKey.RESET);
    }
}
