using Brindle.Battle;

namespace Duskmere;

public static class PackagePayoutModelExtensions
{
    /// <summary>Adds one copy of a character or a piece of equipment. Other content can't be owned this way.</summary>
    public static void AddOwnershipModel(this PackagePayout payout, Model? model)
    {
        switch (model)
        {
            case Monster: payout.AddMob(model.Name); break;
            case PostCard: payout.AddPostCards(model.Name); break;
            case Accessory: payout.AddAccessory(model.Name); break;
            case SubAccessory: payout.AddSubAccessory(model.Name); break;
        }
    }
}
