using Brindle;
using Brindle.Battle;
using Duskmere;

namespace Nightlore;

/// <summary>The player, what the player owns, and the catalogues that describe it.</summary>
internal sealed class PlayerServices : IServiceModule
{
    public void Register(ServiceSlots slots)
    {
        slots.SingletonAs<NLScreenConfig>(typeof(IScreenConfig));
        slots.Only<PlayerParts>();
        slots.Only<PlayerProfile>();
        slots.Only<AccountVariables>();
        slots.Only<HomeChoice>();
        slots.Only<LoginNews>();
        slots.Only<PlayTime>();
        slots.Only<ReviewQuestion>();
        slots.Only<OwnedThings>();
        slots.Only<Refills>();
        slots.Only<HouseMembership>();
        slots.Only<PlayerSave>();
        slots.Only<SignIn>();
        slots.Only<ChibiService>();
        slots.Only<CloudSaveService>();

        slots.Singleton<ModelContainerService<Monster>>();
        slots.Singleton<ModelContainerService<PostCard>>();
        slots.Singleton<ModelContainerService<Accessory>>();
        slots.Singleton<ModelContainerService<SubAccessory>>();
        slots.Singleton<ModelContainerService<Gem>>();
        slots.Singleton<ModelContainerService<Spirit>>();
        slots.Singleton<ModelContainerService<Buff>>();
        slots.Singleton<ModelContainerService<Ability>>();
        slots.Singleton<ModelContainerService<AbilityConfig>>();
        slots.Singleton<ModelContainerService<BattleTargeting>>();
        slots.Singleton<ModelContainerService<AbilityEffect>>();
        slots.Singleton<ModelContainerService<AnimationConfig>>();
        slots.Singleton<ModelContainerService<MonsterConditions>>();
        slots.Singleton<ModelContainerService<HouseCat>>();
        slots.Singleton<ModelContainerService<HouseFish>>();
        slots.Singleton<ModelContainerService<ItemLocations>>();
        slots.Singleton<ModelContainerService<BattleAnimation>>();
        slots.Singleton<ModelContainerService<AbilityAI>>();
        slots.Singleton<MultiModelContainerService<BuffComponent, BuffComponentFile>>();
        slots.Singleton<MultiModelContainerService<AbilityComponent, AbilityComponentFile>>();
        slots.Only<MonsterInstanceDetailsCollectionSortFilter>();
        slots.Transient<Battle>();
    }
}
