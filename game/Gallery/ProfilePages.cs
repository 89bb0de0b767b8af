using Autofac;
using Brindle.Battle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Of the first comment's author.</summary>
[Gallery("OtherPlayerProfile", "Screens")]
public sealed class OtherPlayerProfilePage() : ScreenPage("OtherPlayerProfile")
{
    protected override async Task<object?[]> HandAsync(IComponentContext services) => [(await CommentsPage.FirstCommentAsync(services)).Uid];
}

[Gallery("BuyIcon", "Screens")]
public sealed class BuyIconPage() : ScreenPage("BuyIcon",
    static x => [new IconMonster { Monster = x.Resolve<IModelContainerProvider<Monster>>().Get("CharWesAcademy"), IsPurchable = true, Cost = 750 }]);
