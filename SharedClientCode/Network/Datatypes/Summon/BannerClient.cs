namespace Duskmere;

public sealed class BannerClient
{
    public string Name { get; set; } = null!;
    public string Template { get; set; } = null!;
    public string? ShowcaseTemplate { get; set; }
    public string BannerImage { get; set; } = null!;

    /// <summary>The base spin first, then the second one.</summary>
    public List<ClientSpin>? Spins { get; set; }

    public string? FreePackage { get; set; }

    /// <summary>The free package can be claimed from then on.</summary>
    public long FreePackageNextUTX { get; set; }

    public string Title { get; set; } = null!;
    public bool New { get; set; }
    public long Stop { get; set; }
    public string? FeaturedSSRMob { get; set; }
    public string? FeaturedSRMob { get; set; }
    public string? FeaturedSSRPostCard { get; set; }
    public string? FeaturedSRPostCard { get; set; }
    public bool Limited { get; set; }

    /// <summary>By character.</summary>
    public Dictionary<string, float>? MobDropRates { get; set; }

    public Dictionary<string, float>? PostCardDropRates { get; set; }

    /// <summary>Base name of the artwork and texts of the spins.</summary>
    public string? SpinsName { get; set; }

    public bool ShowTip { get; set; }

    /// <summary>Until then the banner leads the home screen; 0 for never, -1 for ever.</summary>
    public long SecondaryFeatureStopTime { get; set; }
}
