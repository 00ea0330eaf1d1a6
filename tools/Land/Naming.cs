using System.Collections.Generic;
using System.Linq;

namespace Brimhold.Lands;

/// <summary>Makes names of two words that mean the same in each language: Amberford is 琥珀渡 and ท่าอำพัน.</summary>
internal static class Naming
{
    private static readonly Name[] first =
    [
        new("Amber", "琥珀", "อำพัน"), new("Ash", "灰烬", "เถ้า"), new("Beacon", "烽火", "ประภา"), new("Bell", "钟鸣", "ระฆัง"), new("Birch", "白桦", "เบิร์ช"), new("Black", "黑岩", "นิล"),
        new("Bramble", "荆棘", "หนาม"), new("Bright", "晨光", "แสง"), new("Bronze", "青铜", "สำริด"), new("Cedar", "雪松", "ซีดาร์"), new("Cloud", "云栖", "เมฆ"), new("Copper", "赤铜", "ทองแดง"),
        new("Crane", "白鹤", "กระเรียน"), new("Crow", "乌鸦", "กา"), new("Dawn", "黎明", "อรุณ"), new("Deer", "鹿鸣", "กวาง"), new("Dusk", "暮色", "สนธยา"), new("Eagle", "苍鹰", "อินทรี"),
        new("Elder", "古木", "โบราณ"), new("Ember", "余火", "ถ่านไฟ"), new("Falcon", "猎隼", "เหยี่ยว"), new("Fern", "蕨叶", "เฟิร์น"), new("Fox", "赤狐", "จิ้งจอก"), new("Frost", "寒霜", "น้ำค้างแข็ง"),
        new("Gold", "金穗", "ทอง"), new("Grey", "灰石", "เทา"), new("Hare", "野兔", "กระต่าย"), new("Hazel", "榛树", "เฮเซล"), new("Heron", "苍鹭", "กระสา"), new("Honey", "蜜泉", "น้ำผึ้ง"),
        new("Iron", "铁脊", "เหล็ก"), new("Ivy", "常春藤", "ไอวี่"), new("Lark", "云雀", "จาบ"), new("Lantern", "灯笼", "โคม"), new("Linden", "椴树", "ลินเดน"), new("Maple", "红枫", "เมเปิล"),
        new("Mist", "薄雾", "หมอก"), new("Moon", "月影", "จันทร์"), new("Moss", "青苔", "มอส"), new("Oak", "橡树", "โอ๊ก"), new("Otter", "水獭", "นาก"), new("Owl", "夜枭", "ฮูก"),
        new("Pearl", "珍珠", "มุก"), new("Pine", "松林", "สน"), new("Quill", "羽毛", "ขนนก"), new("Rain", "春雨", "ฝน"), new("Raven", "渡鸦", "เรเวน"), new("Red", "赤土", "แดง"),
        new("Reed", "芦苇", "อ้อ"), new("Rose", "玫瑰", "กุหลาบ"), new("Rowan", "花楸", "โรวัน"), new("Salt", "盐滩", "เกลือ"), new("Silver", "银辉", "เงิน"), new("Sparrow", "麻雀", "กระจอก"),
        new("Star", "星落", "ดาว"), new("Stone", "磐石", "ศิลา"), new("Storm", "风暴", "พายุ"), new("Summer", "盛夏", "คิมหันต์"), new("Sun", "朝阳", "ตะวัน"), new("Swan", "天鹅", "หงส์"),
        new("Thistle", "蓟花", "ธิสเซิล"), new("Thorn", "尖刺", "ขวากหนาม"), new("Thunder", "雷鸣", "อัสนี"), new("White", "白石", "ขาว"), new("Willow", "柳荫", "หลิว"), new("Wind", "长风", "ลม"),
        new("Winter", "凛冬", "เหมันต์"), new("Wolf", "苍狼", "หมาป่า"),
    ];

    private static readonly Name[] cities =
    [
        new("hold", "堡", "ป้อม"), new("gate", "关", "ด่าน"), new("haven", "港", "อ่าว"), new("crown", "冠城", "มงกุฎ"), new("keep", "要塞", "ปราการ"), new("market", "集", "ตลาด"),
        new("tower", "塔", "หอ"), new("bridge", "桥", "สะพาน"), new("watch", "望城", "หอยาม"), new("hall", "殿", "โถง"),
    ];

    private static readonly Name[] villages =
    [
        new("ford", "渡", "ท่า"), new("ham", "村", "บ้าน"), new("ton", "庄", "คุ้ม"), new("well", "井", "บ่อ"), new("field", "田", "ทุ่ง"), new("wick", "里", "ย่าน"), new("dale", "谷", "หุบ"),
        new("brook", "溪", "ห้วย"), new("mill", "磨坊", "โรงสี"), new("croft", "圃", "สวน"), new("hollow", "洼", "แอ่ง"), new("stead", "屯", "หมู่บ้าน"), new("garth", "院", "ลาน"), new("lea", "坪", "เนิน"),
        new("bank", "岸", "ฝั่ง"), new("cross", "岔口", "แยก"), new("cote", "舍", "เรือน"), new("marsh", "泽", "บึง"), new("thorpe", "寨", "ชุมชน"), new("wood", "林", "ป่า"), new("orchard", "果园", "ไร่"),
        new("rest", "亭", "ศาลา"), new("hearth", "炉", "เตา"), new("barrow", "冢", "โคก"), new("mead", "原", "นา"), new("combe", "坳", "ซอก"), new("hatch", "栅", "รั้ว"), new("shaw", "丛", "พุ่ม"),
        new("row", "巷", "ตรอก"), new("end", "尾", "ปลายทาง"), new("side", "畔", "ริม"), new("over", "坡", "ลาด"), new("stile", "篱", "บันได"), new("fold", "栏", "คอก"), new("acre", "亩", "แปลง"),
        new("barn", "仓", "ยุ้ง"), new("hedge", "藩", "แนวไม้"), new("pond", "塘", "สระ"), new("spring", "泉", "ตาน้ำ"), new("ridge", "岭", "สัน"), new("path", "径", "ทาง"), new("yard", "场", "ลานบ้าน"),
    ];

    private static readonly Name[] rivers = [new(" River", "河", "แม่น้ำ"), new(" Water", "江", "ธารา"), new(" Run", "川", "ลำธาร"), new(" Beck", "涧", "คลอง")];

    private static readonly Name hold = new("Brimhold", "布林堡", "บริมโฮลด์");

    public static void Run(Land land)
    {
        Give(land.Places.Where(p => p.Kind == PlaceKind.City).OrderByDescending(p => p.Level), cities, 80, (place, name) => place.Name = name);
        Give(land.Places.Where(p => p.Kind == PlaceKind.Village), villages, 81, (place, name) => place.Name = name);
        Give(land.Rivers.OrderByDescending(r => r.Tiles.Length), rivers, 82, (river, name) => river.Name = name);
        land.Places[0].Name = hold;
    }

    /// <summary>No name is given twice while there are new ones.</summary>
    private static void Give<T>(IEnumerable<T> things, Name[] second, int seed, System.Action<T, Name> give)
    {
        var names = first.SelectMany(_ => second, (a, b) => new Name(a.English + b.English, a.Chinese + b.Chinese, b.Thai + a.Thai)).ToArray();
        for (var i = names.Length - 1; i > 0; i--)
        {
            var other = (int)(Noise.Hash(i, 0, seed) * (i + 1));
            (names[i], names[other]) = (names[other], names[i]);
        }
        var next = 0;
        foreach (var thing in things)
            give(thing, names[next++ % names.Length]);
    }
}
