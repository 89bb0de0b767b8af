using CommunityToolkit.Mvvm.Input;
using Nightlore.Engine;

namespace Brindle;

/// <summary>
/// Makes a view model's command available to a template: buttons are wired to its execution, and its can-execute event determines
/// how they look. A disabled component keeps the last command it had.
/// </summary>
public abstract class RelayCommandComponent<TCommand> : BoundWidget<TCommand> where TCommand : class, IRelayCommand
{
    [Authored] private PropertyBindingReference<TCommand> m_MethodName = new("");
    [Authored] private WiredEvent<bool> m_CanExecuteChanged = new();

    public PropertyBindingReference<TCommand> MethodName => m_MethodName;
    public TCommand? RelayCommand { get; set; }
    public WiredEvent<bool> CanExecuteChanged { get => m_CanExecuteChanged; set => m_CanExecuteChanged = value; }

    protected override PropertyBindingReference<TCommand> Reference => m_MethodName;

    /// <summary>The value with which <see cref="CanExecuteChanged"/> is raised.</summary>
    protected abstract bool CanExecuteNow { get; }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        if (RelayCommand is not null)
            RelayCommand.CanExecuteChanged -= OnCanExecuteChanged;
    }

    protected override void OnValue(TCommand? command)
    {
        if (RelayCommand is not null)
            RelayCommand.CanExecuteChanged -= OnCanExecuteChanged;
        RelayCommand = command;
        if (command is not null)
            command.CanExecuteChanged += OnCanExecuteChanged;
        TellCanExecute();
    }

    protected void TellCanExecute() => m_CanExecuteChanged.Invoke(CanExecuteNow);

    private void OnCanExecuteChanged(object? sender, EventArgs e) => TellCanExecute();
}
