/*
 * Registers the page for the hold button, built from its template.
 */
using Nightlore.Engine;

namespace Brindle;

[Gallery("Hold button", "Widgets")]
public sealed class HoldButtonPage() : TemplatePage("Gallery/HoldButton");
