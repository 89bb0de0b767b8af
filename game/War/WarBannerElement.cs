using Brindle;
using Nightlore.Engine;

namespace Nightlore;

public sealed class WarBannerElement : ListElementT<WarBanner>
{
    private const float SecondsOfFade = 0.25f;
    private const float PulsesPerSecond = 0.2f;
    private const float SecondsBetweenRows = 0.3f;

    /// <summary>The banner's cloth, in the house's colour.</summary>
    [Authored(Optional = true)] private Image? cloth;

    /// <summary>The house's data, and the placeholder that pulses until it has been fetched.</summary>
    [Authored(Optional = true)] private CanvasGroup? content;
    [Authored(Optional = true)] private CanvasGroup? awaited;

    protected override void HandleAfterItemChanged(WarBanner? old, WarBanner? value)
    {
        if (value is null)
            return;
        if (cloth is not null)
            cloth.Color = Host.Part<Theme>().ColorOf(value.Icon.Length > 0 ? "of" + value.Icon : "night500");
    }

    protected override void OnUpdate()
    {
        if (Item is not { } house || content is null || awaited is null)
            return;
        var step = Host.Time.Delta / SecondsOfFade;
        if (house.IsAwaited)
            (content.Alpha, awaited.Alpha) = (0, Maths.Easing.PunchSine01((float)(PulsesPerSecond * (Host.Time.Seconds - SecondsBetweenRows * Index))));
        else if (awaited.Alpha > 0)
            awaited.Alpha = Math.Max(0, awaited.Alpha - step);
        else
            content.Alpha = Math.Min(1, content.Alpha + step);
    }
}
