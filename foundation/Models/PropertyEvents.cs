using System.Collections.Concurrent;
using System.ComponentModel;

namespace Brindle;

/// <summary>The same few names are announced again and again; each has one event object.</summary>
internal static class PropertyEvents
{
    private static readonly ConcurrentDictionary<string, (PropertyChangedEventArgs Changed, PropertyChangingEventArgs Changing)> known = [];

    public static PropertyChangedEventArgs Changed(string? property) => Of(property).Changed;

    public static PropertyChangingEventArgs Changing(string? property) => Of(property).Changing;

    private static (PropertyChangedEventArgs Changed, PropertyChangingEventArgs Changing) Of(string? property) =>
        known.GetOrAdd(property ?? "", static x => (new(x), new(x)));
}
