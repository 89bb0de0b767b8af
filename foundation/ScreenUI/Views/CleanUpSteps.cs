using System.Runtime.ExceptionServices;

namespace Brindle;

/// <summary>Runs every step of a clean-up, even if others fail, and throws their exceptions afterwards.</summary>
internal struct CleanUpSteps
{
    private List<Exception>? failures;

    public void Run(Action step)
    {
        try
        {
            step();
        }
        catch (Exception e)
        {
            (failures ??= []).Add(e);
        }
    }

    public readonly void Report()
    {
        if (failures is [var only])
            ExceptionDispatchInfo.Throw(only);
        if (failures is not null)
            throw new AggregateException(failures);
    }
}
