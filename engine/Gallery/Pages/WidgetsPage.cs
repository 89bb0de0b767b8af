namespace Nightlore.Engine;

/// <summary>The shared templates that every screen is made of.</summary>
[Gallery("Widgets")]
public sealed class WidgetsPage() : TemplatePage("Gallery/Widgets");
