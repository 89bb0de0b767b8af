/*
 * Evaluates an operator with two operands and works out its type beforehand. Infer goes through
 * the operands first, then sets Type from the sign and tells the operands what they have to be; it
 * may run repeatedly while types are still being learned. Evaluate relies on that result, since
 * '+' joins texts or adds numbers depending on Type.
 */
namespace Nightlore;

internal sealed class BinaryExpression(string sign, StoryExpression left, StoryExpression right) : StoryExpression
{
    public override StoryValue Evaluate(StoryMachine machine)
    {
        var a = left.Evaluate(machine);
        // The right side is evaluated only if the left hasn't decided the result.
        if (sign == "and")
            return StoryValue.Of(a.Flag && right.Evaluate(machine).Flag);
        if (sign == "or")
            return StoryValue.Of(a.Flag || right.Evaluate(machine).Flag);

        var b = right.Evaluate(machine);
        return sign switch
        {
            "==" => StoryValue.Of(IsSame(a, b)),
            "!=" => StoryValue.Of(!IsSame(a, b)),
            "<" => StoryValue.Of(a.Number < b.Number),
            "<=" => StoryValue.Of(a.Number <= b.Number),
            ">" => StoryValue.Of(a.Number > b.Number),
            ">=" => StoryValue.Of(a.Number >= b.Number),
            "+" when Type == StoryValueType.Text => StoryValue.Of($"{a}{b}"),
            "+" => StoryValue.Of(a.Number + b.Number),
            "-" => StoryValue.Of(a.Number - b.Number),
            "*" => StoryValue.Of(a.Number * b.Number),
            "/" => StoryValue.Of(a.Number / b.Number),
            _ => StoryValue.Of(a.Number % b.Number),
        };
    }

    internal override void Infer(StoryTypes types)
    {
        left.Infer(types);
        right.Infer(types);
        switch (sign)
        {
            case "and" or "or":
                Type = StoryValueType.Flag;
                ExpectBoth(StoryValueType.Flag, types);
                break;
            case "==" or "!=":
                Type = StoryValueType.Flag;
                // Each side is told the other's type, so a known one can settle an unknown one.
                left.Expect(right.Type, types);
                right.Expect(left.Type, types);
                break;
            case "<" or "<=" or ">" or ">=":
                Type = StoryValueType.Flag;
                ExpectBoth(StoryValueType.Number, types);
                break;
            case "+" when left.Type == StoryValueType.Text || right.Type == StoryValueType.Text:
                // A text takes on anything.
                Type = StoryValueType.Text;
                break;
            // Might still be a sum or a joined text, so Type stays Unknown until a later round
            // knows an operand.
            case "+" when left.Type == StoryValueType.Unknown && right.Type == StoryValueType.Unknown:
                break;
            default:
                Type = StoryValueType.Number;
                ExpectBoth(StoryValueType.Number, types);
                break;
        }
    }

    internal override void Expect(StoryValueType type, StoryTypes types)
    {
        // A '+' that is still open becomes a sum once a number is needed, which makes both
        // operands numbers. A needed text proves nothing about them: one may still be a number.
        if (Type == StoryValueType.Unknown && type == StoryValueType.Number)
            ExpectBoth(type, types);
        base.Expect(type, types);
    }

    private void ExpectBoth(StoryValueType type, StoryTypes types)
    {
        left.Expect(type, types);
        right.Expect(type, types);
    }

    /// <summary>
    /// The left value's type decides; whatever isn't a text is compared by Number.
    /// </summary>
    private static bool IsSame(StoryValue a, StoryValue b) => a.Type == StoryValueType.Text ? a.Text == b.Text : a.Number == b.Number;

    public override string ToString() => $"{left} {sign} {right}";
}
