using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>How many messages wait in the rooms that raise the red dot.</summary>
public sealed class UnreadMessages : ObservableComponent
{
    /// <summary>More have no room in a badge, and are too many anyway.</summary>
    private const int Most = 99;

    [Inject] private ChatService chat = null!;
    private int count;

    public int Count { get => count; private set => SetProperty(ref count, value); }

    protected override void OnEnabled()
    {
        chat.UnreadChanged += Show;
        Show();
    }

    protected override void OnDisabled() => chat.UnreadChanged -= Show;

    private void Show() => Count = Math.Min(Most, chat.Unread);
}
