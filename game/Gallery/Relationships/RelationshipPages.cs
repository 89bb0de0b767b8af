using Autofac;
using Brindle;
using Brindle.Battle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

[Gallery("CharacterProfile", "Screens")]
public sealed class CharacterProfilePage() : ScreenPage("CharacterProfile", static _ => ["Wes"])
{
    /// <summary>As if every chapter had been read.</summary>
    public override async Task<IVisualBase?> OpenAsync(IComponentContext services)
    {
        var view = await base.OpenAsync(services);
        if (view is CharacterProfileView { ViewModel: { } shown })
            shown.Stories = [.. services.Resolve<StoryChatService>().GetChatsForCharacter("Wes")
                .SelectMany(static x => x.Chapters!.Select((y, i) => new CharacterProfileStoryViewModel(y, i, x.Name)))];
        return view;
    }
}

[Gallery("InspectCharacter", "Screens")]
public sealed class InspectCharacterPage() : ScreenPage("InspectCharacter", static _ => ["CharMorAcademy"]);

[Gallery("InspectPostCard", "Screens")]
public sealed class InspectPostCardPage() : ScreenPage("InspectPostCard", static _ => ["PCAshmere"]);

[Gallery("ImageFullScreen", "Screens")]
public sealed class ImageFullScreenPage() : ScreenPage("ImageFullScreen", static x => [x.Resolve<IModelMultiContainerProvider>().Find("CharWesAcademy")!]);

[Gallery("RelationshipCompleted", "Screens")]
public sealed class RelationshipCompletedPage() : ScreenPage("RelationshipCompleted", static x =>
{
    var buffs = new RelationshipBuffs(new() { [BattleStats.PDef] = 120 }, new() { [BattleStats.Atk] = 0.02f }, []);
    var relationship = new RelationshipClient
    {
        Name = "Relationship002", LocKey = "Relationship002",
        Mobs = ["CharMorAcademy", "CharSilAcademy", "CharWolAcademy"], Buffs = buffs
    };
    return [new RelationshipsResponse { Buffs = buffs },
        new RelationshipDetails(relationship, true, x.Resolve<IModelMultiContainerProvider>(), x.Resolve<INLInventoryProvider>())];
});
