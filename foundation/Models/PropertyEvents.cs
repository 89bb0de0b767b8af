using System.Collections.Concurrent;
using System.ComponentModel;

namespace Brindle;

/// <summary>Keeps one event object for each property name, because the same few names are announced again and again.</summary>
internal static class PropertyEvents
{
    private static readonly ConcurrentDictionary<string, (PropertyChangedEventArgs Changed, PropertyChangingEventArgs Changing)> known = [];

    public static PropertyChangedEventArgs Changed(string? property) => Of(property).Changed;

    public static PropertyChangingEventArgs Changing(string? property) => Of(property).Changing;

    private static (PropertyChangedEventArgs Changed, PropertyChangingEventArgs Changing) Of(string? property) =>
        known.GetOrAdd(property ?? "", static x => (new(x), new(x)));
}
