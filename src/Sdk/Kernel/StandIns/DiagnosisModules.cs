using System;
using System.Diagnostics;
using ORN.Modules.ClientPerformanceDiagnosis.Client;

namespace ORN.Modules.ClientPerformanceDiagnosis
{
    /// <summary>Nobody measures yet how starts and sign-ins go.</summary>
    public static class ORNClientPerformanceDiagnosisKit
    {
        public static void PrepareClientPerformanceDiagnosis(Action? prepareCallback) => prepareCallback?.Invoke();
    }

    /// <inheritdoc cref="ORNClientPerformanceDiagnosisKit"/>
    public static class ORNClientPerformanceDiagnosis
    {
        private static readonly CPDLaunchDiagnosis launch = new();

        public static ICPDLaunchDiagnosis? GameLaunchDiagnosis() => launch;
        public static CPDGameDiagnosis? GameSceneDiagnosis() => new();
    }
}

namespace ORN.Modules.ClientPerformanceDiagnosis.Client
{
    public interface ICPDLaunchDiagnosis
    {
        void Start();
        void End();
        void Push(CPDLaunchEvent launchEvent);
    }

    internal sealed class CPDLaunchDiagnosis : ICPDLaunchDiagnosis
    {
        public void Start()
        {
        }

        public void End()
        {
        }

        public void Push(CPDLaunchEvent launchEvent)
        {
        }
    }

    /// <summary>A step of the start.</summary>
    public class CPDLaunchEvent(string node)
    {
        public string Node { get; } = node;
        public string Message { get; set; } = "";
        public bool Result { get; set; } = true;
    }

    public enum CPDGeneralCategory
    {
        GeneralSuccess = 0,
        GeneralFailed = 1,
        GeneralCancel = 2,
    }

    public enum CPDThirdPartyScene
    {
        Facebook = 0,
        Wechat = 1,
        Twitter = 2,
        Google = 3,
    }

    /// <summary>A sign-in on another platform. Its time runs from here to the first look at <see cref="Duration"/>.</summary>
    public class CPDThirdPartyMetric(CPDThirdPartyScene thirdPartyScene)
    {
        private readonly Stopwatch stopwatch = Stopwatch.StartNew();

        public CPDThirdPartyScene Scene { get; } = thirdPartyScene;
        public CPDGeneralCategory Category { get; set; }
        public string? Message { get; set; }

        /// <summary>In milliseconds.</summary>
        public long Duration
        {
            get
            {
                stopwatch.Stop();
                return stopwatch.ElapsedMilliseconds;
            }
        }
    }

    public class CPDGameDiagnosis
    {
        public void Send(CPDThirdPartyMetric metric)
        {
        }
    }
}
