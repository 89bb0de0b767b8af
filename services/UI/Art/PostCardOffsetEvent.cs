using System.Numerics;
using Brindle;
using Brindle.Battle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Moves a postcard's picture up by what the card asks for, counted from where the template puts it.</summary>
public sealed class PostCardOffsetEvent : BoundWidget<PostCard>
{
    [Authored] private PropertyBindingReference<PostCard> m_BindPostCard = new();
    private Vector2 originalPosition;

    protected override PropertyBindingReference<PostCard> Reference => m_BindPostCard;

    protected override void OnCreated()
    {
        originalPosition = SceneObject.Rect.AnchoredPosition;
        base.OnCreated();
    }

    protected override void OnValue(PostCard? value) => SceneObject.Rect.AnchoredPosition = originalPosition + new Vector2(0, value?.YOffset ?? 0);
}
