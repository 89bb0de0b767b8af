namespace Nightlore.Engine;

/// <summary>Tries out how figures move.</summary>
[Gallery("Figures")]
public sealed class FiguresPage() : TemplatePage("Gallery/Figures");
