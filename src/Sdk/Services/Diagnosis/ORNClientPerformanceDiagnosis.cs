using System;
using ORN.Bridge.Common;
using ORN.Modules.ClientPerformanceDiagnosis.Client;
using ORN.Modules.ClientPerformanceDiagnosis.LineDiagnosis;

namespace ORN.Modules.ClientPerformanceDiagnosis;

/// <summary>Measures how the game's start, the SDK's requests, sign-ins and connections go on the player's device. Main thread only.</summary>
public sealed class ORNClientPerformanceDiagnosis
{
    private readonly LineDiagnosisRunner gameLineDiagnosis;
    private CPDSdkDiagnosis? sdkDiagnosis;
    private CPDLaunchDiagnosis? launchDiagnosis;
    private bool destroyed;

    internal ORNClientPerformanceDiagnosis()
    {
        // In this order they hear of each configuration.
        CPDConfigProvider.Instance.Configured += ConfigureGame;
        sdkDiagnosis = new CPDSdkDiagnosis();
        gameLineDiagnosis = new LineDiagnosisRunner(CPDEventClient.Send) { minIntervalSeconds = CPDGameConfig.UsualInterval };
        _ = CPDPublisher.Instance;
    }

    /// <returns>null after the SDK's end; else the same one all the time</returns>
    public ICPDLaunchDiagnosis? GameLaunchDiagnosis() => destroyed ? null : launchDiagnosis ??= new CPDLaunchDiagnosis();

    /// <returns>null after the SDK's end</returns>
    public CPDGameDiagnosis? GameSceneDiagnosis() => destroyed ? null : new CPDGameDiagnosis();

    internal CPDSdkDiagnosis? SdkDiagnosis => sdkDiagnosis;

    internal void Destroy()
    {
        ORNBridgeLog.Debug("CPD", "Destroy");
        destroyed = true;
        CPDConfigProvider.Instance.Configured -= ConfigureGame;
        sdkDiagnosis?.Dispose();
        sdkDiagnosis = null;
        gameLineDiagnosis.Dispose();
        CPDPublisher.Instance.Settle();
    }

    private void ConfigureGame()
    {
        var config = CPDConfigProvider.Instance.Config.Game;
        gameLineDiagnosis.Dispose();
        (gameLineDiagnosis.enabled, gameLineDiagnosis.minIntervalSeconds, gameLineDiagnosis.hostPatterns) = (config.LineDiagnosisEnabled, config.Interval, config.Servers);
    }
}

/// <summary>Measures the connections that the server names, each time it has named them.</summary>
public sealed class CPDSdkDiagnosis : IDisposable
{
    private readonly LineDiagnosisRunner runner = new(CPDEventClient.Send) { enabled = false };

    public CPDSdkDiagnosis() => CPDConfigProvider.Instance.Configured += Start;

    public void Dispose()
    {
        runner.Dispose();
        CPDConfigProvider.Instance.Configured -= Start;
    }

    public void Send(CPDSceneMetric sceneMetric) => CPDPublisher.Instance.SendScene(sceneMetric);

    private void Start()
    {
        ORNBridgeLog.Debug("CPD.SDKDiagnosis", "sdk line diagnosis start");
        var config = CPDConfigProvider.Instance.Config.Sdk;
        runner.Dispose();
        runner.enabled = config.LineDiagnosisEnabled;
        runner.Start(config.Lines);
    }
}
