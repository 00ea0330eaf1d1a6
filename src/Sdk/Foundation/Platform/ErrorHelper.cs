using System;
using Brimhold.Engine;
using ORN.Core.Error;
using ORN.Foundation.Log;

namespace ORN.Foundation.Wrappers.Helpers;

/// <summary>Turns the native side's failures into the SDK's errors.</summary>
public static class ErrorHelper
{
    private const string TAG = "ErrorHelper";

    /// <summary>For a failure without a code. Without one of its own it would read as a success, and a purchase or sign-in as done.</summary>
    private const string NoCode = "-4";

    /// <returns>null when the object is no failure of the native side</returns>
    public static ORNError? Map(JavaObject ex)
    {
        try
        {
            using var underlying = ex.Call<JavaObject?>("getUnderlyingException");
            var error = InstanceFromAndroidJavaObject(ex);
            return underlying == null ? error : error.SetUnderlyingError(InstanceFromAndroidJavaObject(underlying));
        }
        catch (Exception e)
        {
            UniformLogger.Debug(TAG, "Map : " + e.Message);
            return null;
        }
    }

    public static ORNError InstanceFromAndroidJavaObject(JavaObject ex)
    {
        var code = ex.Call<string?>("getCode") ?? "";
        UniformLogger.Debug(TAG, "InstanceFromAndroidJavaObject code : " + code);
        return ORNError.Error(code.Length == 0 ? NoCode : code);
    }
}
