using Nightlore.Engine;

namespace Brindle;

/// <summary>Tries out how figures move.</summary>
[Gallery("Figures")]
public sealed class FiguresPage() : TemplatePage("Gallery/Figures");
