using Brindle;

namespace Nightlore;

/// <summary>Lists how likely each guest of a banner is.</summary>
/// <remarks>User objects: the banner, and the keys of the title and the message.</remarks>
public sealed class SummonRatesView : UICanvasComponentView<SummonRatesViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        if (TryGetUserObject<BannerDetails>(userObjects, 0, out var banner))
            ViewModel.Initialize(banner, GetUserStringOrDefault(userObjects, 1, "DisclaimerTitle")!,
                GetUserStringOrDefault(userObjects, 2, "SummonDisclaimerContent")!);
    }
}

public sealed class BannerRateElement : ListElementT<BannerRate>;

[DefaultListElement(typeof(BannerRateElement))]
public sealed class BannerRateList : ListModelContentProvider<BannerRate>;
