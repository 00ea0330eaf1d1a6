namespace Brimhold.Realm.Services;

/// <summary>The publisher's web pages.</summary>
internal static class ServicePages
{
    public static ServiceAnswer Welcome { get; } = Page("The gatehouse", $"""
        <h1>Welcome to the gatehouse</h1>
        <p>Here the hold keeps its notices. Read the <a href="/pages/terms">terms of the hold</a>, or
        <a href='javascript:setTitle("Well met")'>change the sign above the door</a>. The <a href="/pages/reports">scouts' reports</a> lie on the table,
        the <a href="/pages/complaints">complaints</a> below it, and <a href="/pages/opinions">what players think</a> stands on the wall.</p>
        <p>欢迎来到门楼。请阅读<a href="/pages/terms?game_id={SampleGame.ChineseId}">城堡条款</a>。</p>
        <p>ยินดีต้อนรับสู่ป้อมประตู อ่าน<a href="/pages/terms">ข้อกำหนดของปราสาท</a></p>
        <p>أهلا بك في بوابة القلعة. اقرأ <a href="/pages/terms">شروط القلعة</a> قبل الدخول.</p>
        <hr><p><a href="javascript:closeView()">Back to the game</a></p>
        """);

    public static ServiceAnswer Terms(ServiceRequest request) => request.Pick(
        Page("The terms of the hold", """
            <ol><li>Be kind to your neighbours and their horses.</li><li>No fire in the stables.</li><li>What you find in the cellar stays in the cellar.</li></ol>
            """),
        Page("城堡条款", """
            <ol><li>善待您的邻居和他们的马。</li><li>马厩里不许生火。</li><li>在地窖里发现的东西，就留在地窖里。</li></ol>
            """),
        Page("ข้อกำหนดของปราสาท", """
            <ol><li>จงใจดีต่อเพื่อนบ้านและม้าของพวกเขา</li><li>ห้ามก่อไฟในคอกม้า</li><li>สิ่งที่พบในห้องใต้ดิน ให้อยู่ในห้องใต้ดิน</li></ol>
            """));

    public static ServiceAnswer Privacy(ServiceRequest request) => request.Pick(
        Page("Privacy notice", """
            <h1>What the chronicler writes</h1>
            <ol><li>Your name, and the day on which you came.</li><li>What you build, and who burns it down.</li><li>He shows it to nobody whom you haven't named.</li></ol>
            """),
        Page("隐私说明", """
            <h1>编年史官会记下什么</h1>
            <ol><li>您的名字，以及您到来的日子。</li><li>您建造了什么，又是谁把它烧了。</li><li>没有您点名许可，他不给任何人看。</li></ol>
            """),
        Page("คำชี้แจงความเป็นส่วนตัว", """
            <h1>สิ่งที่อาลักษณ์บันทึก</h1>
            <ol><li>ชื่อของคุณ และวันที่คุณมาถึง</li><li>สิ่งที่คุณสร้าง และใครเป็นคนเผา</li><li>เขาไม่ให้ใครดู นอกจากคนที่คุณระบุชื่อไว้</li></ol>
            """));

    /// <param name="title">Is seen over the page, so the body needn't begin with it.</param>
    public static ServiceAnswer Page(string title, string body) =>
        new(200, $"<!doctype html><html><head><meta charset=utf-8><title>{title}</title></head><body>{body}</body></html>", "text/html; charset=utf-8");
}
