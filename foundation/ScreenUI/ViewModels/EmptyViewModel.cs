namespace Brindle;

/// <summary>The view model of views without a state of their own.</summary>
public class EmptyViewModel : VisualViewModelBase;
