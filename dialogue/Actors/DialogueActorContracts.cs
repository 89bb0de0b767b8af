using System.Collections;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

public interface ISceneObjectSorting
{
    int SortingOrder { get; set; }
    int SortingLayerID { get; set; }

    /// <summary>The layer's name; see <see cref="SortingLayers"/>.</summary>
    string SortingLayer { get; set; }
}

/// <summary>What draws an actor. Each actor has one.</summary>
public interface IDialogueActorRenderer : ISceneObjectSorting
{
    /// <summary>Where the drawn body stands; none when it can't be moved alone.</summary>
    Transform? RendererTransform { get; }

    /// <summary>0 to 1.</summary>
    float Opacity { get; set; }

    /// <summary>Fades the actor out where it stands. Bringing it back ends the fade.</summary>
    bool IsVanishing { get; set; }

    IEnumerator StartFadeInRoutine(float duration, RoutineCancellationToken token);

    /// <summary>In the end the actor has left its place, unless the context prevents it.</summary>
    IEnumerator StartFadeOutRoutine(float duration, RoutineCancellationToken token, DialogueFadeContext? context);
}

public sealed class DialogueFadeContext
{
    /// <summary>The actor stays in its place, unseen.</summary>
    public bool DisableFadeOutClearing { get; init; }
}

public interface IDialogueActorAnimator
{
    /// <summary>Plays now, instead of what plays or waits on the layer.</summary>
    void SetAnimation(int layerIndex, string animationName, object? options);

    /// <summary>Plays when everything before it on the layer is over.</summary>
    void QueueAnimation(int layerIndex, string animationName, object? options);

    /// <summary>The lowest layer always counts in full.</summary>
    void SetAnimationLayerWeight(int layerIndex, float weight);
}

public class DialogueActorAnimationOptions
{
    public bool Loop { get; set; }

    /// <summary>In seconds.</summary>
    public float Delay { get; set; }
}

public interface IDialogueSceneObject
{
    void OnSceneObjectCreated();
    void OnSceneObjectDestroyed();
}

/// <summary>Places an actor on the stage.</summary>
public interface IDialogueTransform : IDialogueSceneObject
{
    /// <summary>Setting it doesn't move the actor.</summary>
    DialogueObjectPosition CurrentPositionInfo { get; set; }

    /// <summary>Out of sight, beside the place held until now.</summary>
    void Clear();

    /// <summary>The actor's position after the running walk. Cleared when the actor is gone or leaving.</summary>
    DialogueObjectPosition Destination { get; }

    /// <summary>On the way out from now on, until <see cref="Clear"/> or another place.</summary>
    void Leave();

    void SetPosition(DialogueObjectPosition positioning);
    void SetPositionCenter();
    void SetPositionLeft();
    void SetPositionRight();
    bool FlipX { get; set; }
    bool FlipY { get; set; }
}

public interface IDialogueActorComponentInterruptHandler
{
    void OnInterrupted();
}

public interface IDialogueActorComponentDismissHandler
{
    void OnDismissed();
}

public interface IDialogueActorComponentLineContinuedHandler
{
    void OnLineContinued();
    void OnVoiceLineCompleted();
}

public interface IDialogueActorCreatedHandler
{
    void OnActorCreated(DialogueActor actor);
}
