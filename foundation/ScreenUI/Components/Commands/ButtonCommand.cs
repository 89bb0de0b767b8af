using CommunityToolkit.Mvvm.Input;
using Nightlore.Engine;

namespace Brindle;

/// <summary>Executes a command when the button on the same object is pressed.</summary>
public sealed class ButtonCommand : RelayCommandComponent<IRelayCommand>
{
    /// <summary>The argument for a command that takes a number, such as the index of a choice.</summary>
    [Authored] private int number;

    /// <summary>If true, the button can only be pressed while the command can be executed.</summary>
    [Authored] private bool followsCommand;
    private Button? button;

    protected override bool CanExecuteNow => RelayCommand?.CanExecute(Argument) ?? false;

    private object? Argument => RelayCommand is IRelayCommand<int> ? number : null;

    protected override void OnCreated()
    {
        base.OnCreated();
        button = GetComponent<Button>();
        button?.OnClick.AddListener(Execute);
        if (followsCommand && button is not null)
            CanExecuteChanged.AddListener(x => button.Interactable = x);
    }

    protected override void OnDestroyed()
    {
        button?.OnClick.RemoveListener(Execute);
        base.OnDestroyed();
    }

    /// <summary>
    /// Checks first whether the command can run: an asynchronous command would otherwise run twice at once, and two quick taps would buy twice.
    /// </summary>
    private void Execute()
    {
        if (CanExecuteNow)
            RelayCommand!.Execute(Argument);
    }
}
