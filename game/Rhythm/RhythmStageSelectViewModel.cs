/*
 * Turns the completed stages of each events answer into list items and plays the one that is
 * selected. Initialize and OnExited belong together: without the second, the events service would
 * go on calling a view model that was left.
 */
using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Input;

namespace Nightlore;

/// <summary>The list of completed songs, to play them again.</summary>
public sealed partial class RhythmStageSelectViewModel(EventsService events, RhythmStages songs) : VisualViewModelBase
{
    private bool isPlaying;

    [ObservableProperty] private List<RhythmStageViewModel> stages = [];

    public void Initialize() => events.AddListener(UpdateData);

    public override void OnExited()
    {
        base.OnExited();
        events.RemoveListener(UpdateData);
    }

    public void UpdateData(EventsServiceResponse response)
    {
        // An answer without completed stages leaves the former list in place.
        if (response.ConquestCache.CompletedRhythmStages is { } done)
            Stages = [.. done.Select(static x => new RhythmStageViewModel(x.Key, x.Value))];
    }

    [RelayCommand]
    private async Task StageSelected(RhythmStageViewModel stage)
    {
        // A second selection is ignored until the song is played and submitted; the finally block
        // lifts this even after a failure.
        if (isPlaying)
            return;
        isPlaying = true;
        try
        {
            await songs.PlayAndSubmitAsync(stage.Name);
        }
        finally
        {
            isPlaying = false;
        }
    }
}
