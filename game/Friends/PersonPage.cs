/*
 * Opens the person screen on the signed-in player's own id, resolved from the services.
 */
using Autofac;
using Nightlore.Engine;

namespace Nightlore;

[Gallery("Person", "Screens")]
public sealed class PersonPage() : ScreenPage("Person", static x => [x.Resolve<PlayerDataService>().Uid]);
