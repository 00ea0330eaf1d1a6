/*
 * Formats plain numbers and prices through a helper that is chosen once, when the class is first
 * used. Android leaves both to a Java class, while the other helpers do it in managed code.
 * Without a helper both methods give an empty text.
 */
using System.Globalization;
using Brimhold.Engine;
using ORN.Base.Foundation.Platform;

namespace ORN.Foundation.Wrappers.Helpers;

public interface INumberFormatHelper
{
    string Format(double number);
    /// <summary>
    /// The two locale arguments belong to different platforms: Android passes on the Java object,
    /// and nslocale is read by none of the helpers here.
    /// </summary>
    string Format(string currencyName, double amount, JavaObject? locale, long nslocale);
}

/// <summary>Writes numbers and prices as the player's platform does.</summary>
public static class NumberFormatHelper
{
    private static readonly INumberFormatHelper? numberFormatHelperInstance = ORNPlatformActivator.SelectInstance<INumberFormatHelper>(
        new NumberFormatHelperAndroid(), new NumberFormatHelperIOS(), new NumberFormatHelperOther(), new NumberFormatHelperOther(), new NumberFormatHelperOther());

    public static string Format(double number) => numberFormatHelperInstance?.Format(number) ?? "";

    public static string Format(string currencyName, double amount, JavaObject? locale, long nslocale) =>
        numberFormatHelperInstance?.Format(currencyName, amount, locale, nslocale) ?? "";
}

public sealed class NumberFormatHelperAndroid : INumberFormatHelper
{
    private const string ClassName = "com.orn.wrapper.util.NumberFormatHelper";

    public string Format(double number)
    {
        using var formats = new JavaClass(ClassName);
        return formats.CallStatic<string>("format", number);
    }

    public string Format(string currencyName, double amount, JavaObject? locale, long nslocale)
    {
        using var formats = new JavaClass(ClassName);
        return formats.CallStatic<string>("format", currencyName, amount, locale);
    }
}

public sealed class NumberFormatHelperIOS : INumberFormatHelper
{
    /// <summary>
    /// The invariant culture keeps the output the same on every device, with a point and no
    /// grouping: 1234.5 gives "1234.5".
    /// </summary>
    public string Format(double number) => number.ToString(CultureInfo.InvariantCulture);
    /// <summary>
    /// A price comes back empty here, so the caller needs another text to show.
    /// </summary>
    public string Format(string currencyName, double amount, JavaObject? locale, long nslocale) => "";
}

public sealed class NumberFormatHelperOther : INumberFormatHelper
{
    public string Format(double number) => number.ToString(CultureInfo.InvariantCulture);
    /// <summary>
    /// Interpolation follows the current culture, unlike the plain number above: 4.99 gives "USD
    /// 4.99" under an English culture and "USD 4,99" under a German one.
    /// </summary>
    public string Format(string currencyName, double amount, JavaObject? locale, long nslocale) => $"{currencyName} {amount}";
}
