using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Input;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A song of the tower that the player has completed.</summary>
public sealed record RhythmStageViewModel(string Name, int Stars)
{
    public string NameKey => Name + "Name";
    public string DescriptionKey => Name + "Description";
}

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
        if (response.ConquestCache.CompletedRhythmStages is { } done)
            Stages = [.. done.Select(static x => new RhythmStageViewModel(x.Key, x.Value))];
    }

    [RelayCommand]
    private async Task StageSelected(RhythmStageViewModel stage)
    {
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

public sealed class RhythmStageSelectView : UICanvasComponentView<RhythmStageSelectViewModel>
{
    [Inject] private EventsService events = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        base.OnViewInitialize(userObjects);
        ViewModel.Initialize();
        // The list comes from the tower's data, which isn't loaded before its first visit.
        events.InitializConquestDetailsAsync(force: false).Forget();
    }
}

public sealed class RhythmStageListElement : ListElementT<RhythmStageViewModel>
{
    [Authored] private PropertyBindingReference<IRelayCommand<RhythmStageViewModel>> m_PlayCommand = new("StageSelectedCommand, Source: Parents");

    [Wired]
    public void PlayCommand()
    {
        if (Item is not null)
            m_PlayCommand.GetValueNoBinding(this)?.Execute(Item);
    }
}

[DefaultListElement(typeof(RhythmStageListElement))]
public sealed class RhythmStageSelectContentProvider : ListModelContentProvider<RhythmStageViewModel>;
