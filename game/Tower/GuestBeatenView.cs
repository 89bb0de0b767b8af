namespace Nightlore;

/// <summary>What somebody leaves behind who was met in person, and beaten.</summary>
public sealed class GuestBeatenView : RewardsLootView;
