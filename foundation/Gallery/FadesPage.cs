/*
 * Registers the page that compares fades, built from its template.
 */
using Nightlore.Engine;

namespace Brindle;

[Gallery("Fades", "Foundation")]
public sealed class FadesPage() : TemplatePage("Gallery/Fades");
