using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <remarks>User objects: the spirits or the ids of owned ones, and what to do with the chosen one.</remarks>
public class GenericSpiritSelectView : TwoStepSelectView<GenericSpiritSelectViewModel, SpiritInstanceDetails>
{
    public static void Show(IPopupFactory popupFactory, ListModel<SpiritInstanceDetails> spirits, Action<SpiritInstanceDetails> selected) =>
        popupFactory.ShowPopupOnTopAsync<GenericSpiritSelectView>(spirits, selected).Forget();

    protected override void OnViewInitialize(object?[]? userObjects) => ViewModel.Initialize(userObjects![0], (Action<SpiritInstanceDetails>?)userObjects[1]);
}

public sealed class TrainingSpiritSelectView : GenericSpiritSelectView;
