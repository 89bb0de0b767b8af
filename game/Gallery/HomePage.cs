/*
 * Shows the home template in the gallery without any further setup.
 */
using Nightlore.Engine;

namespace Nightlore;

[Gallery("Home", "Game")]
public sealed class HomePage() : TemplatePage("Home/Home");
