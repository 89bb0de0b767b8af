/*
 * Carries out the renderer's side of an actor on the one WorldRenderer that a subclass supplies.
 * Opacity and sorting live in that renderer alone, so there is no second copy to keep in step.
 * Both fades are left to DialogueActorFade, which gets this object twice, as component and as
 * renderer.
 */
using System.Collections;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>An actor that one renderer draws, whatever it consists of.</summary>
public abstract class DialogueActorBody : Component, IDialogueActorRenderer
{
    [Inject] private RenderTextureFadeService? fades;

    public virtual Transform? RendererTransform => Transform as RectTransform;
    public virtual float Opacity { get => Renderer.Color.A; set => Renderer.Color = Renderer.Color with { A = value }; }
    /// <summary>
    /// Only a mark: DialogueActorFade sets it, and clears it when the actor returns or is gone.
    /// </summary>
    public bool IsVanishing { get; set; }
    public int SortingOrder { get => Renderer.SortingOrder; set => Renderer.SortingOrder = value; }
    public int SortingLayerID { get => Renderer.SortingLayer; set => Renderer.SortingLayer = value; }
    public string SortingLayer { get => SortingLayers.NameOf(SortingLayerID); set => SortingLayerID = SortingLayers.Find(value); }

    protected abstract WorldRenderer Renderer { get; }

    public IEnumerator StartFadeInRoutine(float duration, RoutineCancellationToken token) => DialogueActorFade.In(this, this, fades, duration, token);

    public IEnumerator StartFadeOutRoutine(float duration, RoutineCancellationToken token, DialogueFadeContext? context) =>
        DialogueActorFade.Out(this, this, fades, duration, token, context);
}
