/*
 * Describes a cat's present stay in the guild house and links it to its HouseCat model. Only the
 * plain values go into JSON; the model is looked up by Name through CacheSingleton afterwards.
 */
using System.Text.Json.Serialization;
using Brindle.Battle;

namespace Duskmere;

/// <summary>A cat that is in the guild house now.</summary>
public sealed class GuildCatClient : IModelInstance<HouseCat>
{
    public string Name { get; set; } = null!;
    public int FishEaten { get; set; }
    public long ExitUtx { get; set; }

    /// <summary>When it last ate.</summary>
    public long FishUtx { get; set; }

    public int Slot { get; set; }

    [JsonIgnore]
    public HouseCat? Cat { get; set; }

    /// <summary>
    /// Another way to reach Cat, not a second store: setting either changes both.
    /// </summary>
    [JsonIgnore]
    public HouseCat? ModelSingleton { get => Cat; set => Cat = value; }

    /// <summary>
    /// Name must be set first, since it is the lookup key.
    /// </summary>
    public void CacheSingleton(IModelContainerProvider<HouseCat> provider) => Cat = provider.Get(Name);

    public void CacheSingleton(HouseCat? model) => Cat = model;
}
