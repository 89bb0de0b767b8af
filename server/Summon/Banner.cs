using Brindle.Battle;
using Duskmere;

namespace Nightlore.Server;

public sealed class Banner
{
    /// <summary>The sum of all weights. Whole numbers make the published rates exact.</summary>
    private const int Scale = 100_000;

    /// <summary>The banner as the game gets it, without rates and progress.</summary>
    public BannerClient Client { get; set; } = new();

    public List<Chance> Chances { get; set; } = [];

    /// <summary>Featured guests share this part of the chance of their kind and rarity.</summary>
    public double FeaturedShare { get; set; }

    /// <summary>All possible guests, with their weights.</summary>
    public List<(string Name, int Weight)> Guests(WorldContent content)
    {
        string?[] featured = [Client.FeaturedSSRMob, Client.FeaturedSRMob, Client.FeaturedSSRPostCard, Client.FeaturedSRPostCard];
        var guests = new List<(string, int)>();
        foreach (var chance in Chances)
        {
            var names = chance.IsPostCard
                ? content.Catalogues.GetAll<PostCard>().Where(x => x.Rarity == chance.Rarity).Select(x => x.Name).ToList()
                : content.Catalogues.GetAll<Monster>().Where(x => x.Visible && x.Rarity == chance.Rarity).Select(x => x.Name).ToList();
            var star = names.Find(featured.Contains);
            var whole = chance.Weight * Scale;
            var forStar = star is null ? 0 : (int)(whole * FeaturedShare);
            if (star is not null)
                guests.Add((star, forStar));
            names.Remove(star!);
            guests.AddRange(names.Select(x => (x, (whole - forStar) / names.Count)));
        }
        return guests;
    }

    /// <summary>The weight is a share of all weights.</summary>
    public sealed record Chance(MonsterRarity Rarity, bool IsPostCard, int Weight);
}
