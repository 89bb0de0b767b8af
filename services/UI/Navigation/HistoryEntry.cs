namespace Nightlore;

public sealed record HistoryEntry(PopupAssetReferenceSetting Route);
