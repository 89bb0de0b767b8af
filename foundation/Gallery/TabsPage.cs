/*
 * Registers the tabs and switches pages under Widgets, each with its template path.
 */
using Nightlore.Engine;

namespace Brindle;

[Gallery("Tabs", "Widgets")]
public sealed class TabsPage() : TemplatePage("Gallery/Tabs");

[Gallery("Switches", "Widgets")]
public sealed class SwitchesPage() : TemplatePage("Gallery/Switches");
