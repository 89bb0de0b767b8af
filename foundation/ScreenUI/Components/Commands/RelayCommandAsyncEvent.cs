using CommunityToolkit.Mvvm.Input;
using Nightlore.Engine;

namespace Brindle;

/// <summary>An asynchronous command. While it runs, it can't be executed again unless the command itself allows that.</summary>
public sealed class RelayCommandAsyncEvent : RelayCommandComponent<IAsyncRelayCommand>
{
    [Authored] private WiredEvent m_ExecuteStarted = new();
    [Authored] private WiredEvent m_ExecuteCompleted = new();

    public WiredEvent ExecuteStarted => m_ExecuteStarted;

    /// <summary>Not raised when the command failed or was cancelled.</summary>
    public WiredEvent ExecuteCompleted => m_ExecuteCompleted;

    protected override bool CanExecuteNow => CanExecute();

    public bool CanExecute() => RelayCommand?.CanExecute(null) ?? false;

    /// <summary>Executes the command. A failure is logged.</summary>
    [Wired]
    public void Execute() => ExecuteAsync().Forget();

    public async Task ExecuteAsync()
    {
        if (!CanExecute())
            return;
        var command = RelayCommand!;
        m_ExecuteStarted.Invoke();
        await command.ExecuteAsync(null);
        m_ExecuteCompleted.Invoke();
    }

    [Wired]
    public bool CanBeCanceled() => RelayCommand?.CanBeCanceled ?? false;

    [Wired]
    public void CancelCommand() => RelayCommand?.Cancel();
}
