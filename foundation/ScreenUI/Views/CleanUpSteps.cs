using System.Runtime.ExceptionServices;

namespace Brindle;

/// <summary>Runs every step of an end, whatever the others do, and reports afterwards.</summary>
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
