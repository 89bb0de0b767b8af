using Brindle;

namespace Nightlore;

/// <summary>A cell explains on a press what is asked for.</summary>
public sealed class PieceCostCell : ListElementT<PieceCost>;

[DefaultListElement(typeof(PieceCostCell))]
public sealed class PieceCostList : ListModelContentProvider<PieceCost>;

public sealed class PieceSetBonusCell : ListElementT<SetBonusLevel>;

[DefaultListElement(typeof(PieceSetBonusCell))]
public sealed class PieceSetBonusList : ListModelContentProvider<SetBonusLevel>;
