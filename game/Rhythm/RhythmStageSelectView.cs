/*
 * Shows the completed songs as a list and lets the player start one again. The view subscribes its
 * view model to the events service and then asks for the data. Each song is shown by a
 * RhythmStageListElement, whose PlayCommand hands the song to the StageSelectedCommand bound from
 * its parents.
 */
using Brindle;
using CommunityToolkit.Mvvm.Input;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A song of the tower that the player has completed.</summary>
public sealed record RhythmStageViewModel(string Name, int Stars)
{
    public string NameKey => Name + "Name";
    public string DescriptionKey => Name + "Description";
}

public sealed class RhythmStageSelectView : UICanvasComponentView<RhythmStageSelectViewModel>
{
    [Inject] private EventsService events = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        base.OnViewInitialize(userObjects);
        // Subscribes before the request below, so that its answer can't arrive unheard.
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
        // Without an item, or without a command behind the binding, a press does nothing.
        if (Item is not null)
            m_PlayCommand.GetValueNoBinding(this)?.Execute(Item);
    }
}

[DefaultListElement(typeof(RhythmStageListElement))]
public sealed class RhythmStageSelectContentProvider : ListModelContentProvider<RhythmStageViewModel>;
