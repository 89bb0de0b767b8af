using System.Collections;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Shows one of the two tracks. Until its days are known, placeholders shimmer; then the popup grows to the track's height.</summary>
public sealed class LoginBonusItemLayout : BoundWidget<LoginBonusDetails>
{
    private const float ShimmerDelay = 0.3f;

    [Authored] private PropertyBindingReference<LoginBonusDetails> m_LoginBonusDetails = new();
    [Authored] private LoginBonusTrack? m_BeginnerTrack;
    [Authored] private LoginBonusTrack? m_ConsecutiveTrack;
    [Authored] private float m_DefaultBottomBonusContainerHeight = 788;
    [Authored] private CanvasGroup? m_BottomBeginnerBonusContent;
    [Authored] private CanvasGroup? m_BottomConsecutiveBonusContent;
    [Authored] private LayoutElement m_BottomContainer = null!;
    [Authored] private CanvasGroup? m_LoadingSkeleton;
    [Authored] private Button? m_ClaimAllButton;
    private Routine? shimmer;

    protected override PropertyBindingReference<LoginBonusDetails> Reference => m_LoginBonusDetails;

    protected override void OnCreated()
    {
        foreach (var group in new[] { m_BottomBeginnerBonusContent, m_BottomConsecutiveBonusContent, m_LoadingSkeleton })
            group?.Alpha = 0;
        ShowClaimButton(false);
        base.OnCreated();
    }

    protected override void OnValue(LoginBonusDetails? details)
    {
        m_BeginnerTrack?.SceneObject.SetActive(details is { IsBeginnerTrack: true });
        m_ConsecutiveTrack?.SceneObject.SetActive(details is { IsBeginnerTrack: false });
        if (details is null)
        {
            shimmer ??= m_LoadingSkeleton is null ? null : StartRoutine(Shimmer(m_LoadingSkeleton));
            return;
        }
        var track = details.IsBeginnerTrack ? m_BeginnerTrack : m_ConsecutiveTrack;
        track?.UpdateTrackWithDetails(details);
        Reveal(track, details.IsBeginnerTrack ? m_BottomBeginnerBonusContent : m_BottomConsecutiveBonusContent);
    }

    private void Reveal(LoginBonusTrack? track, CanvasGroup? content)
    {
        shimmer?.Stop();
        shimmer = null;
        if (m_LoadingSkeleton is { Alpha: > 0 } skeleton)
            Tween.Alpha(skeleton, 0, 1);

        var height = m_DefaultBottomBonusContainerHeight;
        if (track is not null)
        {
            var rect = (RectTransform)track.Transform;
            Host.Part<CanvasScheduler>().RebuildNow(rect);
            height = rect.Rect.Height;
        }
        Tween.Value(SceneObject, m_BottomContainer.PreferredHeight, height, 1, x => m_BottomContainer.PreferredHeight = x).Ease("InOutCubic");
        if (content is not null)
            Tween.Alpha(content, 1, 1).Ease("OutBack");
        if (ShowClaimButton(true) is { } button)
            Tween.Alpha(button, 1, 0.5f).Ease("OutBack");
    }

    /// <summary>The hidden button keeps its place, so that the popup opens in its final size.</summary>
    private CanvasGroup? ShowClaimButton(bool isThere)
    {
        var group = m_ClaimAllButton?.SceneObject.GetOrAddComponent<CanvasGroup>();
        if (group is not null)
            (group.Alpha, group.Interactable, group.BlocksRaycasts) = (0, isThere, isThere);
        return group;
    }

    /// <summary>Placeholders brighten one after the other, in waves of five seconds.</summary>
    private IEnumerator Shimmer(CanvasGroup skeleton)
    {
        Tween.Alpha(skeleton, 1, 0.3f);
        for (var time = 0f; ; time += Host.Time.Delta)
        {
            for (var i = 0; i < skeleton.Transform.ChildCount; i++)
            {
                if (skeleton.Transform.GetChild(i).GetComponent<CanvasGroup>() is { } item)
                    item.Alpha = (MathF.Sin(MathF.Tau * (time - ShimmerDelay * i) * 0.2f - MathF.PI / 2) + 1) / 2;
            }
            yield return null;
        }
    }
}
