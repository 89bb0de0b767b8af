/*
 * Makes the components of one scene object act as a single actor. OnCreated sorts the siblings
 * into lists by the handler interfaces they implement, and the stage's later calls, such as
 * OnInterrupt, go through these lists in component order. OnActorCreated gives the actor its id
 * and name before it tells the creation handlers. The place and the renderer are looked up when
 * asked for and then kept.
 */
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A character on the stage. Its sibling components place it, draw it and move its mouth.</summary>
public sealed class DialogueActor : Component
{
    /// <summary>
    /// May be missing; the dummy sprite then gets no provider and shows no picture.
    /// </summary>
    [Inject] private RenderTextureProvider? renderTextureProvider;
    private readonly List<IDialogueActorComponentInterruptHandler> interruptHandlers = [];
    private readonly List<IDialogueActorComponentDismissHandler> dismissHandlers = [];
    private readonly List<IDialogueActorComponentLineContinuedHandler> lineContinuedHandlers = [];
    private IDialogueTransform? dialogueTransform;
    private IDialogueActorRenderer? dialogueRenderer;

    /// <summary>The id under which the recorder keeps the actor.</summary>
    public int PlaybackId { get; set; }

    /// <summary>The name that scripts call it by.</summary>
    public string ActorKeyName { get; private set; } = "";

    /// <summary>
    /// The kept component is checked on each access and searched again when Live no longer yields
    /// it, so a replaced one is found.
    /// </summary>
    public IDialogueTransform? DialogueTransform => dialogueTransform = dialogueTransform.Live() ?? GetComponent<IDialogueTransform>();

    public IDialogueActorRenderer? DialogueRenderer => dialogueRenderer = dialogueRenderer.Live() ?? GetComponent<IDialogueActorRenderer>();

    public RectTransform RectTransform => SceneObject.Rect;

    /// <summary>For effects that draw the whole actor through a material.</summary>
    public DialogueDummySpriteController GetOrCreateDummySpriteComponent()
    {
        // Repeated calls share one controller, and with it one list of materials.
        var dummy = SceneObject.GetOrAddComponent<DialogueDummySpriteController>();
        dummy.Provider = renderTextureProvider;
        return dummy;
    }

    public void SetActive(bool enabled) => SceneObject.SetActive(enabled);

    /// <summary>The stage calls it once, when the actor stands below it.</summary>
    public void OnActorCreated(int actorId, string actorKeyName)
    {
        (PlaybackId, ActorKeyName) = (actorId, actorKeyName);
        SetActive(true);
        // Walks a copy, because a handler may add a component, as GetOrCreateDummySpriteComponent
        // does, and that would disturb the walk.
        foreach (var component in SceneObject.Components.ToArray())
            (component as IDialogueActorCreatedHandler)?.OnActorCreated(this);
    }

    public void OnInterrupt() => interruptHandlers.ForEach(static x => x.OnInterrupted());

    public void OnLineDismissed() => dismissHandlers.ForEach(static x => x.OnDismissed());

    public void OnLineContinued() => lineContinuedHandlers.ForEach(static x => x.OnLineContinued());

    public void OnVoiceLineCompleted() => lineContinuedHandlers.ForEach(static x => x.OnVoiceLineCompleted());

    protected override void OnCreated()
    {
        // Done once, so components added later get no interrupt, dismiss or continue calls. The
        // tests are independent: a component with several of the interfaces enters several lists.
        foreach (var component in SceneObject.Components)
        {
            if (component is IDialogueActorComponentInterruptHandler interrupt)
                interruptHandlers.Add(interrupt);
            if (component is IDialogueActorComponentDismissHandler dismiss)
                dismissHandlers.Add(dismiss);
            if (component is IDialogueActorComponentLineContinuedHandler lineContinued)
                lineContinuedHandlers.Add(lineContinued);
        }
    }
}
