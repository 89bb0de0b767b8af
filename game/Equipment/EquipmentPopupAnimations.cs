namespace Nightlore;

public enum AccessoryPopupAnimationStatus
{
    Default,
    LevelUpEvolution,
    PeculiarityRankUp,
    Research,
    Gems,
    GemsUpgrade,
    Stats,
}

public enum PostCardPopUpAnimation
{
    Default,
    Awakening,
    LevelUpAndEvolution,
    PeculiarityRankUp,
    Research,
    Gems,
    GemsUpgrade,
    FullScreenPostCard,
    Stats,
}

public sealed class AccessoryPopupAnimation : EquipmentPopupAnimation
{
    protected override string LevelPanel => nameof(AccessoryPopupAnimationStatus.LevelUpEvolution);
}

public sealed class PostCardPopupAnimation : EquipmentPopupAnimation
{
    protected override string LevelPanel => nameof(PostCardPopUpAnimation.LevelUpAndEvolution);
}
