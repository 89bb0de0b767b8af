using Nightlore.Engine;

namespace Nightlore;

/// <summary>Formatters for the game's numbers in localized texts.</summary>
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
