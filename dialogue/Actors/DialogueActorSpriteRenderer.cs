using System.Collections;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>An actor that is a single picture.</summary>
public sealed class DialogueActorSpriteRenderer : Component, IDialogueActorRenderer
{
    [Authored] private SpriteRenderer spriteRenderer = null!;
    [Inject] private RenderTextureFadeService? fades;

    public Transform? RendererTransform => Transform as RectTransform;

    public float Opacity { get => spriteRenderer.Color.A; set => spriteRenderer.Color = spriteRenderer.Color with { A = value }; }

    public int SortingOrder { get => spriteRenderer.SortingOrder; set => spriteRenderer.SortingOrder = value; }
    public int SortingLayerID { get => spriteRenderer.SortingLayer; set => spriteRenderer.SortingLayer = value; }
    public string SortingLayer { get => SortingLayers.NameOf(SortingLayerID); set => SortingLayerID = SortingLayers.Find(value); }

    public IEnumerator StartFadeInRoutine(float duration, RoutineCancellationToken token) => DialogueActorFade.In(this, this, fades, duration, token);

    public IEnumerator StartFadeOutRoutine(float duration, RoutineCancellationToken token, DialogueFadeContext? context) =>
        DialogueActorFade.Out(this, this, fades, duration, token, context);

    public void ResetAllParametersToDefault() { }

    public void ResetExpression() { }

    public void ResetCustomParameters() { }
}
