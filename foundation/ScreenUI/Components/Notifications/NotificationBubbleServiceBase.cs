/*
 * Holds the raised flags, some with an int, and tells the registered receivers about changes.
 * Flags change through the methods or through messages, which the constructor subscribes to and
 * Dispose gives up. Notify doesn't say which flag changed: receivers ask All or Any for
 * themselves. A caller that passes dontNotify has to call Notify later, or the receivers keep
 * their old state.
 */
using CommunityToolkit.Mvvm.Messaging;
using Nightlore.Engine;

namespace Brindle;

public sealed record ReceiverEntry(INotificationDotReceiver Receiver, SceneObject? Owner)
{
    /// <summary>
    /// Fixed at creation, because a destroyed owner compares equal to null later. This tells such
    /// an entry from one that never had an owner.
    /// </summary>
    public bool DidSetOwner { get; } = Owner is not null;
}

/// <summary>The raised flags of the whole game, and the dots that show them.</summary>
public interface INotificationBubbleService
{
    IEnumerable<string> AllFlags { get; }
    List<ReceiverEntry> Recievers { get; }
    void Add(INotificationDotReceiver receiver, SceneObject? owner, bool dontNotify = false);
    void Remove(INotificationDotReceiver receiver);
    void MarkViewed(string key, bool dontNotify = false);
    void MarkViewed(IEnumerable<string> keys);
    bool All(IEnumerable<string> flags);
    bool Any(IEnumerable<string> flags);

    /// <summary>Notifies every receiver. Code that changes many flags does so silently and calls this once.</summary>
    void Notify();
}

public class NotificationBubbleServiceBase : INotificationBubbleService, IRecipient<NotificationBubbleMessage>,
    IRecipient<NotificationBubbleViewedMessage>, IDisposable
{
    private readonly HashSet<string> m_Flags = [];
    private readonly Dictionary<string, int> m_FlagInts = [];
    private readonly IMessenger messenger;

    public NotificationBubbleServiceBase(IMessenger messenger)
    {
        this.messenger = messenger;
        messenger.RegisterAll(this);
    }

    public IEnumerable<string> AllFlags => m_Flags;
    public List<ReceiverEntry> Recievers { get; } = [];

    public void Add(INotificationDotReceiver receiver, SceneObject? owner, bool dontNotify = false)
    {
        // A second Add of the same receiver changes nothing, not even its owner, and doesn't call
        // it.
        if (Recievers.Exists(x => ReferenceEquals(x.Receiver, receiver)))
            return;
        Recievers.Add(new(receiver, owner));
        // Only the newcomer is called, so that it can show flags raised before it came.
        if (!dontNotify)
            receiver.OnNotificationDotChanged(new(this));
    }

    public void Remove(INotificationDotReceiver receiver)
    {
        // Entries with a destroyed owner are swept out here, but only when the given receiver was
        // found.
        if (Recievers.RemoveAll(x => ReferenceEquals(x.Receiver, receiver)) > 0)
            Recievers.RemoveAll(static x => x.DidSetOwner && x.Owner == null);
    }

    public void SetFlag(string key, bool dontNotify = false)
    {
        // An int stored earlier under this key stays, and receivers are called even if the flag
        // was raised already.
        m_Flags.Add(key);
        NotifyUnless(dontNotify);
    }

    public void SetFlagInt(string key, int value, bool dontNotify = false)
    {
        m_Flags.Add(key);
        m_FlagInts[key] = value;
        NotifyUnless(dontNotify);
    }

    public void RemoveFlag(string key, bool dontNotify = false)
    {
        m_Flags.Remove(key);
        m_FlagInts.Remove(key);
        NotifyUnless(dontNotify);
    }

    public int GetFlagInt(string key, int defaultValue) => m_FlagInts.GetValueOrDefault(key, defaultValue);

    public bool TryGetFlagInt(string key, out int value) => m_FlagInts.TryGetValue(key, out value);

    public void MarkViewed(string key, bool dontNotify = false) => RemoveFlag(key, dontNotify);

    public void MarkViewed(IEnumerable<string> keys)
    {
        // The keys may be AllFlags, a live view of the set being changed, hence the copy. Silent
        // removal leaves one notification for the whole batch.
        foreach (var key in keys.ToArray())
            RemoveFlag(key, dontNotify: true);
        Notify();
    }

    /// <summary>
    /// An empty list gives true here, but false in Any.
    /// </summary>
    public bool All(IEnumerable<string> flags) => flags.All(m_Flags.Contains);

    public bool Any(IEnumerable<string> flags) => flags.Any(m_Flags.Contains);

    public void Notify()
    {
        // A receiver may add or remove receivers in its callback, and changing the list during the
        // loop would throw. One removed meanwhile is still called in this round.
        foreach (var entry in Recievers.ToArray())
            entry.Receiver.OnNotificationDotChanged(new(this));
    }

    public void Receive(NotificationBubbleMessage message)
    {
        // Only an int is stored; a message with another kind of value just raises the flag.
        if (message.IntValue is { } value)
            SetFlagInt(message.Flag, value);
        else
            SetFlag(message.Flag);
    }

    public void Receive(NotificationBubbleViewedMessage message) => RemoveFlag(message.Flag);

    public virtual void Dispose()
    {
        messenger.UnregisterAll(this);
        GC.SuppressFinalize(this);
    }

    private void NotifyUnless(bool silent)
    {
        if (!silent)
            Notify();
    }
}
