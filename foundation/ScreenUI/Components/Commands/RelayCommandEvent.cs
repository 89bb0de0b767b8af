using CommunityToolkit.Mvvm.Input;
using Nightlore.Engine;

namespace Brindle;

/// <summary>A command without argument.</summary>
public sealed class RelayCommandEvent : RelayCommandComponent<IRelayCommand>
{
    protected override bool CanExecuteNow => CanExecute();

    public bool CanExecute() => RelayCommand?.CanExecute(null) ?? false;

    /// <summary>
    /// Checks first whether the command can run: an asynchronous command would otherwise run twice at once, and two quick taps would buy twice.
    /// </summary>
    [Wired]
    public void Execute()
    {
        if (CanExecute())
            RelayCommand!.Execute(null);
    }
}

/// <summary>A command that takes a number, such as the index of a choice.</summary>
public sealed class RelayCommandIntEvent : RelayCommandComponent<IRelayCommand<int>>
{
    protected override bool CanExecuteNow => CanExecute(0);

    public bool CanExecute(int argument) => RelayCommand?.CanExecute(argument) ?? false;

    [Wired]
    public void Execute(int argument)
    {
        if (CanExecute(argument))
            RelayCommand!.Execute(argument);
    }
}
