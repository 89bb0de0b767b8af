using CommunityToolkit.Mvvm.Input;
using Nightlore.Engine;

namespace Brindle;

/// <summary>Runs commands of the view model when rows are pressed or held, with the item's index in the source.</summary>
public sealed class ListContentProviderSelectionCommandHandler : ListSelection
{
    [Authored] private PropertyBindingReference<IRelayCommand<int>> m_SelectCommand = new();
    [Authored] private PropertyBindingReference<IRelayCommand<int>> m_HeldCommand = new();

    public override void HandleOnToggleSelected(object? item, bool status) { }

    protected override void SendSelect(int sourceIndex) => Run(m_SelectCommand, sourceIndex);

    protected override void SendHeld(int sourceIndex) => Run(m_HeldCommand, sourceIndex);

    /// <summary>A command that still runs can't be executed again, so two quick taps open only one screen.</summary>
    private void Run(PropertyBindingReference<IRelayCommand<int>> command, int sourceIndex)
    {
        if (command.GetValueNoBinding(this) is { } found && found.CanExecute(sourceIndex))
            found.Execute(sourceIndex);
    }
}
