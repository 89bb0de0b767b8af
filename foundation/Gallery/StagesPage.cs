/*
 * Registers the stages page under Foundation, with its template path.
 */
using Nightlore.Engine;

namespace Brindle;

[Gallery("Stages", "Foundation")]
public sealed class StagesPage() : TemplatePage("Gallery/Stages");
