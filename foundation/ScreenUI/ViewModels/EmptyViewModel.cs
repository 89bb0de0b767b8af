namespace Brindle;

/// <summary>For views without a state of their own.</summary>
public class EmptyViewModel : VisualViewModelBase;
