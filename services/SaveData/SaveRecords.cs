using System.Text.Json.Serialization;
using Duskmere;

namespace Nightlore;

/// <summary>What every start reads from this device, as <see cref="CommonUtils.Learn"/> wants it.</summary>
[JsonSourceGenerationOptions(GenerationMode = JsonSourceGenerationMode.Metadata)]
[JsonSerializable(typeof(ChatSaveData))]
[JsonSerializable(typeof(ClientBattleData))]
[JsonSerializable(typeof(LocalSaveData))]
internal sealed partial class SaveRecords : JsonSerializerContext;
