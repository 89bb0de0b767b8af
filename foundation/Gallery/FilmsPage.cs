/*
 * Registers the page that plays films, built from its template.
 */
using Nightlore.Engine;

namespace Brindle;

[Gallery("Films", "Foundation")]
public sealed class FilmsPage() : TemplatePage("Gallery/Films");
