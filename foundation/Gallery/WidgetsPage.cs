using Nightlore.Engine;

namespace Brindle;

/// <summary>The shared templates that every screen is made of.</summary>
[Gallery("Widgets", "Widgets")]
public sealed class WidgetsPage() : TemplatePage("Gallery/Widgets");
