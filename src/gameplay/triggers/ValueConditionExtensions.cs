using System.Numerics;

namespace Orrery.Gameplay;

static class ValueConditionExtensions
{
    public static bool Holds<T>(this ValueCondition condition, T value, T required)
        where T : IComparisonOperators<T, T, bool> =>
        condition switch
        {
            ValueCondition.Equals => value == required,
            ValueCondition.NotEquals => value != required,
            ValueCondition.Less => value < required,
            ValueCondition.Greater => value > required,
            ValueCondition.LessOrEquals or ValueCondition.AtMost => value <= required,
            ValueCondition.GreaterOrEquals or ValueCondition.AtLeast => value >= required,
            _ => false,
        };
}
