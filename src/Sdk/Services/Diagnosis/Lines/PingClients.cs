using System;
using Brimhold.Engine;
using ORN.Bridge.Common;

namespace ORN.Modules.ClientPerformanceDiagnosis.LineDiagnosis.Wrapper;

public interface IPingClient : IDisposable
{
    /// <param name="timeout">In milliseconds, for one try.</param>
    /// <param name="interval">In milliseconds, between two tries.</param>
    /// <param name="context">Comes back with the result.</param>
    void Ping(string host, int nTry, int timeout, int interval, long context);
}

/// <summary>Measures nothing.</summary>
public sealed class PingClientEditor(ILineDiagnosisResultHandler handler) : IPingClient
{
    public void Ping(string host, int nTry, int timeout, int interval, long context) => handler.OnFinish(context, new LineDiagnosisInfo(host, 1));

    public void Dispose()
    {
    }
}

/// <summary>Lets the phone's side measure.</summary>
public sealed class PingClientAndroid(ILineDiagnosisResultHandler handler) : IPingClient
{
    private JavaObject? runner;

    public void Ping(string host, int nTry, int timeout, int interval, long context)
    {
        runner ??= new JavaObject("com.orn.wrapper.sdk.cpd.ORNCommandRunner");
        runner.Call<long>("ping", host, nTry, timeout, interval, new AndroidPingResultListenerImpl(context, host, handler));
    }

    public void Dispose()
    {
        runner?.Call("destroy");
        runner = null;
    }
}

/// <summary>Brings the phone's result to the main thread.</summary>
public sealed class AndroidPingResultListenerImpl(long context, string host, ILineDiagnosisResultHandler? listener) : JavaProxy("com.orn.wrapper.sdk.cpd.ping.PingCallback")
{
    private const string TAG = "CPD.APing";
    private const int Success = 5;

    public void onPingPrepared(long id)
    {
    }

    public void onPing(long id, JavaObject? result)
    {
    }

    public void onPingFinish(long id, JavaObject? result, JavaObject status) => ORNBridgeLog.Info(TAG, $"onPingFinish, Status: {status.Call<int>("ordinal")}", subThread: true);

    public void onPingAnalyzeFinish(long id, JavaObject? pingAnalyseResult, JavaObject status)
    {
        ORNBridgeLog.Info(TAG, "AnalyzeFinish", subThread: true);
        LineDiagnosisInfo result;
        if (pingAnalyseResult != null && status.Call<int>("ordinal") == Success)
            result = AnalyseResultFromJavaObject(pingAnalyseResult);
        else
        {
            ORNBridgeLog.Warn(TAG, "CMD_ANALYSE_STATUS_ERROR", subThread: true);
            result = new LineDiagnosisInfo(host, 1);
        }
        MainThread.Post(() => listener?.OnFinish(context, result));
    }

    private LineDiagnosisInfo AnalyseResultFromJavaObject(JavaObject obj)
    {
        ORNBridgeLog.Debug(TAG, $"task host: {host} return host:{obj.Call<string>("getHost")}", subThread: true);
        return new LineDiagnosisInfo(host, Read("getLoss"), Read("getRttAvg"), Read("getRttWorst"), Read("getRttBest"), Read("getRttStDev"), Read("getRttLast"));

        float Read(string method) => obj.Call<float>(method);
    }
}
