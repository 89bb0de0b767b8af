using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Nightlore.Engine;

namespace Nightlore;

[GameService]
public sealed class InputService(EventSystem eventSystem, BrindleUIInputModule inputSystem, IMessenger messenger, ILogger logger) : IInputService, IDisposable
{
    private const double SecondsUntilIndicator = 3;

    private readonly List<string> networkBlocks = [];
    private readonly Display display = Host.Current.Part<Display>();
    private CancellationTokenSource? cts;
    private CancellationTokenSource? iapCts;
    private IDisposable? keyBlock;
    private int sleepTimeoutCounter;
    private bool isDisposed;

    public List<string> Blocks { get; set; } = [];
    public int SleepTimeoutCounter => sleepTimeoutCounter;
    public bool IsSleepBlocked => display.StaysAwake;

    public bool HasBlock(string name) => Blocks.Contains(name);

    public void SetBlock(string name, bool isNetwork = false)
    {
        Blocks.Add(name);
        if (isNetwork)
            networkBlocks.Add(name);
        eventSystem.Selected = null;
        UpdateEventSystem();
    }

    public void RemoveBlock(string name)
    {
        Blocks.Remove(name);
        networkBlocks.Remove(name);
        UpdateEventSystem();
    }

    public void AddSleepTimeoutBlocker() => SetSleepTimeout(sleepTimeoutCounter + 1);

    public void RemoveSleepTimeoutBlocker() => SetSleepTimeout(Math.Max(0, sleepTimeoutCounter - 1));

    public void ShowIAPIndicator(bool show)
    {
        Cancel(ref iapCts);
        messenger.Send(new FullScreenLoadingIndicatorMessage { Show = show, IAP = true });
    }

    /// <summary>Any later call takes this one back.</summary>
    public void ShowIAPIndicator(bool show, float delay)
    {
        Cancel(ref iapCts);
        iapCts = new();
        SendLaterAsync(new() { Show = show, IAP = true }, delay, iapCts.Token).Forget();
    }

    public void Dispose()
    {
        isDisposed = true;
        Cancel(ref cts);
        Cancel(ref iapCts);
        keyBlock?.Dispose();
        inputSystem.SetInputBlocked(false);
        display.StaysAwake = false;
    }

    private void UpdateEventSystem()
    {
        // After a restart the input is the next game's, whatever still ends here.
        if (isDisposed)
            return;
        var isBlocked = Blocks.Count > 0;
        if (isBlocked)
        {
            keyBlock ??= eventSystem.Blocks.Block(nameof(InputService));
        }
        else
        {
            keyBlock?.Dispose();
            keyBlock = null;
        }
        inputSystem.SetInputBlocked(isBlocked);

        if (networkBlocks.Count == 0)
        {
            Cancel(ref cts);
            messenger.Send(new FullScreenLoadingIndicatorMessage { Show = false, Network = true });
        }
        else if (cts is null)
        {
            cts = new();
            SendLaterAsync(new() { Show = true, Network = true }, SecondsUntilIndicator, cts.Token).Forget();
        }
    }

    private async Task SendLaterAsync(FullScreenLoadingIndicatorMessage message, double delay, CancellationToken cancel)
    {
        if (delay > 0)
            await Wait.Seconds(delay, cancel);
        messenger.Send(message);
    }

    private void SetSleepTimeout(int counter)
    {
        sleepTimeoutCounter = counter;
        logger.Log($"Sleep timeout count now set to {counter}");
        display.StaysAwake = counter > 0;
    }

    private static void Cancel(ref CancellationTokenSource? source)
    {
        source?.Cancel();
        source?.Dispose();
        source = null;
    }
}
