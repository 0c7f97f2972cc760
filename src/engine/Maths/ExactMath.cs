namespace Hollin;

/// <summary>
/// Trigonometric functions, exponential and logarithm that only use additions, multiplications, divisions and square roots, which every processor rounds
/// in the same way. The C library's functions differ between systems, which would desync the simulation. Relative errors stay below 1e-14, far less than
/// single precision can show.
/// </summary>
public static class ExactMath
{
    const double HalfPi = 1.5707963267948966;

    // HalfPi in two parts. The first has 33 bits, so that its multiples are exact for all angles in a game.
    const double HalfPiHigh = 1.57079632673412561417;
    const double HalfPiLow = 6.07710050650619224932e-11;
    const double Ln2 = 0.69314718055994530942;

    public static double Sin(double x) => Wave(x, 0);

    public static double Cos(double x) => Wave(x, 1);

    /// <summary>The angle between (x, y) and the x axis, from -pi to pi. 0 for (0, 0).</summary>
    public static double Atan2(double y, double x)
    {
        if (double.IsNaN(x) || double.IsNaN(y))
            return double.NaN;
        if (x == 0 && y == 0)
            return 0;
        double ax = Math.Abs(x),
            ay = Math.Abs(y);
        double angle = ay <= ax ? ArcOfUnit(ay / ax) : HalfPi - ArcOfUnit(ax / ay);
        if (double.IsInfinity(ax) && double.IsInfinity(ay))
            angle = HalfPi / 2;
        if (x < 0)
            angle = 2 * HalfPi - angle;
        return y < 0 ? -angle : angle;
    }

    public static double Asin(double x) => x is < -1 or > 1 ? double.NaN : Atan2(x, Math.Sqrt((1 - x) * (1 + x)));

    public static double Acos(double x) => x is < -1 or > 1 ? double.NaN : Atan2(Math.Sqrt((1 - x) * (1 + x)), x);

    public static double Exp(double x)
    {
        if (double.IsNaN(x))
            return x;
        if (x > 709.7)
            return double.PositiveInfinity;
        if (x < -745)
            return 0;
        double n = Math.Floor(x / Ln2 + 0.5);
        double r = x - n * Ln2;
        return Math.ScaleB(ExponentSeries(r), (int)n);
    }

    /// <summary>The natural logarithm. NaN for negative numbers.</summary>
    public static double Log(double x)
    {
        if (double.IsNaN(x) || x < 0)
            return double.NaN;
        if (x == 0)
            return double.NegativeInfinity;
        if (double.IsInfinity(x))
            return x;
        int exponent = Math.ILogB(x);
        double m = Math.ScaleB(x, -exponent);
        if (m > 1.4142135623730951)
        {
            m *= 0.5;
            exponent++;
        }
        double s = (m - 1) / (m + 1);
        return 2 * s * LogarithmSeries(s * s) + exponent * Ln2;
    }

    /// <summary>Whole exponents up to 1024 are calculated by multiplication, so that squares are exact. A negative base needs a whole exponent.</summary>
    public static double Pow(double x, double exponent)
    {
        if (exponent == 0 || x == 1)
            return 1;
        if (double.IsNaN(x) || double.IsNaN(exponent))
            return double.NaN;
        if (exponent == Math.Floor(exponent) && Math.Abs(exponent) <= 1024)
            return exponent > 0 ? WholePower(x, (int)exponent) : 1 / WholePower(x, -(int)exponent);
        if (x < 0)
            return exponent == Math.Floor(exponent) ? Exp(exponent * Log(-x)) * (exponent % 2 == 0 ? 1 : -1) : double.NaN;
        return x == 0
            ? exponent > 0
                ? 0
                : double.PositiveInfinity
            : Exp(exponent * Log(x));
    }

    static double WholePower(double x, int n)
    {
        double result = 1;
        for (; n > 0; n >>= 1, x *= x)
            if ((n & 1) != 0)
                result *= x;
        return result;
    }

    static double Wave(double x, int quarter)
    {
        if (double.IsNaN(x) || double.IsInfinity(x))
            return double.NaN;
        double n = Math.Floor(x / HalfPi + 0.5);
        double r = x - n * HalfPiHigh - n * HalfPiLow;
        int turn = (int)(((long)n + quarter) & 3);
        double value = (turn & 1) == 0 ? SineSeries(r) : CosineSeries(r);
        return turn < 2 ? value : -value;
    }

    // PERF: written with constant factors, because a division for each term takes five times as long.
    static double SineSeries(double r)
    {
        double q = r * r;
        return r
            * (
                1
                + q
                    * (
                        -1 / 6.0
                        + q
                            * (
                                1 / 120.0
                                + q
                                    * (
                                        -1 / 5040.0
                                        + q
                                            * (
                                                1 / 362880.0
                                                + q * (-1 / 39916800.0 + q * (1 / 6227020800.0 + q * (-1 / 1307674368000.0 + q * (1 / 355687428096000.0))))
                                            )
                                    )
                            )
                    )
            );
    }

    static double CosineSeries(double r)
    {
        double q = r * r;
        return 1
            + q
                * (
                    -1 / 2.0
                    + q
                        * (
                            1 / 24.0
                            + q
                                * (
                                    -1 / 720.0
                                    + q
                                        * (
                                            1 / 40320.0
                                            + q
                                                * (
                                                    -1 / 3628800.0
                                                    + q
                                                        * (
                                                            1 / 479001600.0
                                                            + q * (-1 / 87178291200.0 + q * (1 / 20922789888000.0 + q * (-1 / 6402373705728000.0)))
                                                        )
                                                )
                                        )
                                )
                        )
                );
    }

    static double ExponentSeries(double r) =>
        1
        + r
            * (
                1
                + r
                    * (
                        1 / 2.0
                        + r
                            * (
                                1 / 6.0
                                + r
                                    * (
                                        1 / 24.0
                                        + r
                                            * (
                                                1 / 120.0
                                                + r
                                                    * (
                                                        1 / 720.0
                                                        + r
                                                            * (
                                                                1 / 5040.0
                                                                + r
                                                                    * (
                                                                        1 / 40320.0
                                                                        + r
                                                                            * (
                                                                                1 / 362880.0
                                                                                + r
                                                                                    * (
                                                                                        1 / 3628800.0
                                                                                        + r * (1 / 39916800.0 + r * (1 / 479001600.0 + r * (1 / 6227020800.0)))
                                                                                    )
                                                                            )
                                                                    )
                                                            )
                                                    )
                                            )
                                    )
                            )
                    )
            );

    static double LogarithmSeries(double q) =>
        1
        + q
            * (
                1 / 3.0
                + q
                    * (
                        1 / 5.0
                        + q * (1 / 7.0 + q * (1 / 9.0 + q * (1 / 11.0 + q * (1 / 13.0 + q * (1 / 15.0 + q * (1 / 17.0 + q * (1 / 19.0 + q * (1 / 21.0))))))))
                    )
            );

    // Arc tangent for 0 to 1. The angle is halved twice, so that the series only gets arguments below 0.2.
    static double ArcOfUnit(double t)
    {
        t /= 1 + Math.Sqrt(1 + t * t);
        t /= 1 + Math.Sqrt(1 + t * t);
        return 4 * t * LogarithmSeries(-t * t);
    }
}
