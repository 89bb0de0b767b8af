using Autofac;
using Brindle;
using Brindle.Battle;
using Nightlore.Engine;

namespace Nightlore;

[Gallery("Equipment", "Screens")]
public sealed class EquipmentPage() : ScreenPage("PostCard", static services =>
{
    var (player, catalogue) = (services.Resolve<PlayerDataService>(), services.Resolve<IModelMultiContainerProvider>());
    var holder = services.Resolve<INLInventoryProvider>().GetMonsters().First(static x => x.PostCard is not null);
    return [new PostCardInstanceDetails(player.Rank, holder, holder.PostCard!, catalogue), null, (Action<PostCardInstanceDetails, bool>)(static (_, _) => { })];
});
