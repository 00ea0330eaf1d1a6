/*
 * Answers questions about a second-version document. Texts are looked up by their paths each time
 * they are asked for, while the maintenance period is parsed once, in the constructor.
 * UnderMaintenance weighs the announced state, that period and one moment in time, which it keeps
 * from then on. That moment doesn't move with the clock, so judging a later one takes an object
 * made with a later time.
 */
using ORN.Base.Foundation.ORNObject;
using ORN.Foundation.Log;
using ORN.Framework.VO;
using ORN.Modules.AppConf.VO;

namespace ORN.Modules.AppConf.VO
{
    /// <summary>What a document of the second version says. A text that it lacks is null.</summary>
    public interface ORNPrimaryAppConfParsedDataV2
    {
        string? MessagesContentMaintain { get; }
        string? MessagesContentLogin { get; }

        /// <summary>Whether nobody may play at the server's time.</summary>
        bool UnderMaintenance();

        /// <summary>
        /// The period itself is there even when the document names no times; then its two ends are
        /// null.
        /// </summary>
        ORNTimePeriod MaintainTimePeriod { get; }

        /// <summary>Those who may play all the same.</summary>
        string? UpdateIsMaintainWhiteUid { get; }

        string? URLStoreGoogle { get; }
        string? URLStoreApple { get; }
        string? URLSocialLogo { get; }
        string? URLSocialUrl { get; }
        string? URLNewsUrl { get; }
        string? URLGuideUrl { get; }
        string? URLCdkeyUrl { get; }
        string? IOSReviewSettingServerId { get; }
        string? IOSReviewSettingClientVersion { get; }
        string? IOSReviewSettingLoginServerIp { get; }
        string? IOSReviewSettingLoginServerPort { get; }
    }
}

namespace ORN.Modules.AppConf.Extended
{
    public class ORNPrimaryAppConfParsedDataV2Impl : ORNPrimaryAppConfParsedDataV2
    {
        private const string TAG = "ORNPromaryAppConfParsedDataV2";

        private readonly ORNJObjectSafe rawData;
        /// <summary>
        /// Not readonly, since UnderMaintenance fills it in when it is null or has a timestamp of
        /// 0.
        /// </summary>
        private ORNEasternStandardTime? serverTime;

        /// <param name="serverTime">When the document came; null takes the time of the first question.</param>
        public ORNPrimaryAppConfParsedDataV2Impl(ORNEasternStandardTime? serverTime, ORNJObjectSafe document)
        {
            (this.serverTime, rawData) = (serverTime, document);
            // Text reads rawData, so this has to stay below the assignment.
            MaintainTimePeriod = ORNTimePeriod.GetPeriodTime(Text("Update.isMaintain.offset"), Text("Update.isMaintain.startAt"), Text("Update.isMaintain.endAt"));
        }

        public string? MessagesContentMaintain => Text("Messages.content.maintain");
        public string? MessagesContentLogin => Text("Messages.content.login");
        public ORNTimePeriod MaintainTimePeriod { get; }
        public string? UpdateIsMaintainWhiteUid => Text("Update.isMaintain.whiteUid");
        public string? URLStoreGoogle => Text("Url.storeGoogle");
        public string? URLStoreApple => Text("Url.storeApple");
        public string? URLSocialLogo => Text("Url.socialLogo");
        public string? URLSocialUrl => Text("Url.socialUrl");
        public string? URLNewsUrl => Text("Url.newsUrl");
        public string? URLGuideUrl => Text("Url.guideUrl");
        public string? URLCdkeyUrl => Text("Url.cdkeyUrl");
        public string? IOSReviewSettingServerId => Text("IosReviewSetting.serverId");
        public string? IOSReviewSettingClientVersion => Text("IosReviewSetting.clientVersion");
        public string? IOSReviewSettingLoginServerIp => Text("IosReviewSetting.loginServerIp");
        public string? IOSReviewSettingLoginServerPort => Text("IosReviewSetting.loginServerPort");

        /// <summary>Counts with the time at which the document came. Without both ends the announcement alone decides.</summary>
        public bool UnderMaintenance()
        {
            var state = Text("Update.isMaintain.state");
            UniformLogger.Debug(TAG, "UnderMaintenance state : " + state);
            // Only the exact text "1" announces a closure. A missing state is null and leaves the
            // game open, whatever the period says.
            if (state != "1")
                return false;
            // A timestamp of 0 counts as unknown, like null. With state "1" and only a start
            // given, the answer is true even before that start.
            if (MaintainTimePeriod is not { StartAt: { Timestamp: not 0 } start, EndAt: { Timestamp: not 0 } end })
                return true;
            // The substitute is stored, so later calls compare with the same moment as the first.
            if (serverTime is not { Timestamp: not 0 })
                serverTime = ORNEasternStandardTime.Now();
            UniformLogger.Debug(TAG, $"ServerTime：{serverTime.Date}, StartAt：{start.Date}, EndAt：{end.Date}");
            // The start belongs to the period and the end doesn't. With a start of 1000 and an end
            // of 2000, the times 1000 and 1999 give true, 999 and 2000 give false.
            return start.Timestamp <= serverTime.Timestamp && serverTime.Timestamp < end.Timestamp;
        }

        private string? Text(string path) => rawData.GetFiled<string>(path, null);
    }
}
