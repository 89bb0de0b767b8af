/*
 * Describes a caught fish and links it to its HouseFish model. JSON leaves the model out, so Fish
 * stays null until CacheSingleton or a setter fills it.
 */
using System.Text.Json.Serialization;
using Brindle.Battle;

namespace Duskmere;

public sealed class GuildFishClient : IModelInstance<HouseFish>
{
    public string Name { get; set; } = null!;
    public long CatchUTX { get; set; }

    [JsonIgnore]
    public HouseFish? Fish { get; set; }

    [JsonIgnore]
    public HouseFish? ModelSingleton { get => Fish; set => Fish = value; }

    /// <summary>
    /// Looks the model up by Name, which therefore has to be filled before.
    /// </summary>
    public void CacheSingleton(IModelContainerProvider<HouseFish> provider) => Fish = provider.Get(Name);

    public void CacheSingleton(HouseFish? model) => Fish = model;
}
