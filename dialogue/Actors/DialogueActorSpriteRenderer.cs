using Nightlore.Engine;

namespace Nightlore;

/// <summary>An actor that is a single picture.</summary>
public sealed class DialogueActorSpriteRenderer : DialogueActorBody
{
    [Authored] private SpriteRenderer spriteRenderer = null!;

    protected override WorldRenderer Renderer => spriteRenderer;
}
