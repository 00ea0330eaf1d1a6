-- key = { English, Chinese, Thai }

return {
    login_title = { "Enter the realm", "进入王国", "เข้าสู่อาณาจักร" },
    login_question = { "By what name shall we know you?", "我们该如何称呼您？", "เราควรเรียกท่านว่าอะไร" },
    login_hint = { "Your name", "您的名字", "ชื่อของท่าน" },
    login_enter = { "Log in", "登录", "เข้าสู่ระบบ" },
    login_servers = { "Choose your land", "选择您的领地", "เลือกดินแดนของท่าน" },
    login_players = { "{1} online", "{1} 人在线", "ออนไลน์ {1} คน" },
    login_last = { "Last visited", "上次访问", "เยือนล่าสุด" },
    login_connecting = { "Sending a messenger…", "正在派出信使……", "กำลังส่งผู้ส่งสาร…" },
    login_unreachable = { "The gates stay closed. Try again in a moment.", "城门紧闭，请稍后再试。", "ประตูเมืองยังปิดอยู่ โปรดลองอีกครั้ง" },
    login_refused = { "A name has 1 to 16 characters.", "名字应为 1 到 16 个字符。", "ชื่อต้องมี 1 ถึง 16 ตัวอักษร" },
    login_again = { "You were away for too long. Please log in again.", "您离开太久了，请重新登录。", "ท่านไม่อยู่นานเกินไป โปรดเข้าสู่ระบบอีกครั้ง" },

    player_level = { "Level {1}", "等级 {1}", "เลเวล {1}" },
    player_lost = { "The connection is lost. Looking for a way back…", "连接已断开，正在重新连接……", "การเชื่อมต่อหลุด กำลังเชื่อมต่อใหม่…" },

    coin = { "Gold", "金币", "ทองคำ" },
    coin_about = { "Pays for soldiers and walls. Trade brings it in.", "用来招募士兵、修筑城墙，靠贸易获得。", "ใช้จ้างทหารและสร้างกำแพง ได้มาจากการค้า" },
    wood = { "Wood", "木材", "ไม้" },
    wood_about = { "Houses and bridges are built of it. The valley's forest has plenty.", "用来建造房屋和桥梁，山谷的森林里取之不尽。", "ใช้สร้างบ้านและสะพาน มีมากในป่าของหุบเขา" },
    food = { "Food", "粮食", "เสบียง" },
    food_about = { "Feeds soldiers and millers alike. It grows on the fields by the river.", "养活士兵和磨坊主，产自河边的田地。", "เลี้ยงทั้งทหารและชาวโรงสี ปลูกในทุ่งริมแม่น้ำ" },

    home_title = { "Where to?", "前往何处？", "จะไปที่ใด" },
    valley_title = { "The valley", "山谷", "หุบเขา" },
    valley_about = { "Visit the castle, the village and the river between them.", "看看城堡、村庄和它们之间的河流。", "เยือนปราสาท หมู่บ้าน และแม่น้ำที่คั่นกลาง" },
    leave_title = { "Leave the realm", "离开王国", "ออกจากอาณาจักร" },
    leave_about = { "Back to the gates, to enter under another name.", "回到城门，用另一个名字进入。", "กลับไปที่ประตูเมืองเพื่อใช้ชื่ออื่น" },

    valley_castle = { "Castle Brimhold", "布里姆霍尔德城堡", "ปราสาทบริมโฮลด์" },
    valley_village = { "The millers' village", "磨坊村", "หมู่บ้านโรงสี" },

    chat_title = { "Voices of the realm", "王国之声", "เสียงแห่งอาณาจักร" },
    chat_hint = { "Say something", "说点什么", "พูดอะไรสักหน่อย" },
    chat_send = { "Send", "发送", "ส่ง" },
}
