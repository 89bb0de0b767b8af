using SmartFormat.Core.Extensions;

namespace Brindle;

/// <summary>The game's data by name, for texts such as "{PlayerData.PlayerName}".</summary>
public interface IDataStoreService
{
    void AddHandler(DataStoreHandler handler);
    void RemoveHandler(DataStoreHandler handler);
    bool TryEvaluateSelector(ISelectorInfo selectorInfo);
}

/// <summary>True only when the selector was recognised and its result set.</summary>
public delegate bool DataStoreHandler(ISelectorInfo selectorInfo);
