using Nightlore.Engine;

namespace Nightlore;

/// <summary>Several fields, one button: it opens when all of them are right.</summary>
public sealed class NLTextInputValidatorGroup : Component
{
    [Authored] private Button? ConfirmButton;

    private readonly List<NLTextInputValidator> validators = [];

    [field: Authored] public WiredEvent<bool> OnValidationChanged { get; private set; } = new();
    public IReadOnlyList<NLTextInputValidator> Validators => validators;

    public void Register(NLTextInputValidator validator)
    {
        if (!validators.Contains(validator))
            validators.Add(validator);
    }

    public void Unregister(NLTextInputValidator validator) => validators.Remove(validator);

    public void ValidationChanged(NLTextInputValidator reporting, bool isValid)
    {
        var all = validators.TrueForAll(x => x == reporting ? isValid : x.IsValid().IsSuccess);
        if (ConfirmButton != null)
            ConfirmButton.Interactable = all;
        OnValidationChanged.Invoke(all);
    }
}
