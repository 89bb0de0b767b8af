using Nightlore.Engine;

namespace Nightlore;

/// <summary>What texts of the game can say of its numbers, besides what all texts can.</summary>
public sealed class GameFormatters : IServiceModule
{
    public static void Register(StringTables tables)
    {
        if (tables.Formatter.Has("timestamp"))
            return;
        tables.Formatter.Add(new LocalizeXPToLevelFormatter());
        tables.Formatter.Add(new UnixTimestampFormatter(tables));
    }

    public void Register(ServiceSlots slots) => Register(slots.Scope.Host.Part<StringTables>());
}
