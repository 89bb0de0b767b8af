namespace Duskmere;

/// <summary>What the client keeps with the account, per shard.</summary>
public enum ClientVariable
{
    MenuCharacter,
    MenuCard,
    MenuShowCard,
    BackgroundName,
    FishCharacter,
    TutorialStatus,
    FreeNameChange,
    CampusExtraTutorialStatus,
    TrainingExtraTutorialStatus,
    GuildBulletinRead,
    WarTutorialStatus,
    AccessoryExchange,
    CommentsWarning,
}
