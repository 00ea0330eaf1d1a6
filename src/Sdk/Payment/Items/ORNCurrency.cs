/*
 * Numbers the currencies and gives each a name to show to players and a code for exchange with
 * others; both names start from the enum member's own name, with a few exceptions.
 */
using System.Collections.Generic;

namespace Brimhold.Sdk.Payment;

public static class ORNCurrency
{
    /// <summary>Numbered in this order: stored prices hold the numbers.</summary>
    public enum Currency
    {
        /// <summary>
        /// The rest count on from here: AED is 1, BRL 20, BSD 21. A new currency belongs at the
        /// end, since one put in between would shift all that follow.
        /// </summary>
        RMB = 0,
        AED, AFN, ALL, AMD, ANG, AOA, ARS, AUD, AWG, AZN, BAM, BBD, BDT, BGN, BHD, BIF, BMD, BND, BOB, BRL,
        BSD, BTN, BWP, BYR, BZD, CAD, CDF, CHF, CLF, CLP, CNH, CNY, COP, CRC, CUP, CVE, CYP, CZK, DEM, DJF,
        DKK, DOP, DZD, ECS, EGP, ERN, ETB, EUR, FJD, FKP, FRF, GBP, GEL, GHS, GIP, GMD, GNF, GTQ, GYD, HKD,
        HNL, HRK, HTG, HUF, IDR, IEP, ILS, INR, IQD, IRR, ISK, ITL, JMD, JOD, JPY, KES, KGS, KHR, KMF, KPW,
        KRW, KWD, KYD, KZT, LAK, LBP, LKR, LRD, LSL, LTL, LVL, LYD, MAD, MDL, MGA, MKD, MMK, MNT, MOP, MRO,
        MUR, MVR, MWK, MXN, MXV, MYR, MZN, NAD, NGN, NIO, NOK, NPR, NZD, OMR, PAB, PEN, PGK, PHP, PKR, PLN,
        PYG, QAR, RON, RSD, RUB, RWF, SAR, SBD, SCR, SDG, SEK, SGD, SHP, SIT, SLL, SOS, SRD, STD, SVC, SYP,
        SZL, THB, TJS, TMT, TND, TOP, TRY, TTD, TWD, TZS, UAH, UGX, USD, UYU, UZS, VEF, VND, VUV, WST, XAF,
        XAG, XAU, XCD, XCP, XDR, XOF, XPD, XPF, XPT, YER, ZAR, ZMW, ZWL,
    }

    /// <summary>Those that players don't know by their code.</summary>
    private static readonly Dictionary<string, string> displayNameMap = new() { ["TWD"] = "NT$" };

    /// <summary>
    /// TWD gives NT$, while USD, not being in the map, gives USD.
    /// </summary>
    public static string GetDisplayName(Currency currency) => displayNameMap.GetValueOrDefault(currency.ToString(), currency.ToString());

    /// <summary>
    /// RMB and the separate member CNY both give CNY, so the code alone doesn't tell which of them
    /// it came from.
    /// </summary>
    public static string GetISO4217DisplayName(Currency currency) => currency == Currency.RMB ? "CNY" : currency.ToString();
}
