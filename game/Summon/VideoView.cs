using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class VideoViewModel : VisualViewModelBase
{
    [ObservableProperty, NotifyPropertyChangedFor(nameof(Guests))] private List<SummonHistoryItem> spinResults = [];

    public PackagePayout Guests
    {
        get
        {
            var all = new PackagePayout();
            SpinResults.ForEach(x => all.AddPayout(x.PackagePayout));
            return all;
        }
    }
}

/// <summary>Plays the film of a past invitation again, and shows its guests.</summary>
/// <remarks>User object: the past invitation.</remarks>
public sealed class VideoView : UICanvasComponentView<VideoViewModel>
{
    [Authored] private VideoLoader videoLoader = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    public static void Show(IPopupFactory popupFactory, SummonHistoryItem invitation) => popupFactory.ShowPopupOnTopAsync<VideoView>(invitation).Forget();

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        if (TryGetUserObject<SummonHistoryItem>(userObjects, 0, out var invitation))
            ViewModel.SpinResults = [invitation];
    }

    protected override void OnViewEnter(object?[]? userObjects) => videoLoader.Play(0, isLooping: true, forceCreateNewTexture: true);

    protected override void OnViewExit() => videoLoader.Stop(hideRenderTexture: false, stopAudioScope: true);
}
