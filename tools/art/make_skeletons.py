"""Writes the figures' skeletons: assets/skeletons/pawn.json and die.json. Run it from the project's folder."""
import json
def k(*keys): return [list(x) for x in keys]
# --- pawn: foot at the origin, head and eyes hang on the body
parts=[{"name":"shadow","sprite":"shadow_round","alpha":0.5},
 {"name":"root"},
 {"name":"body","parent":"root","sprite":"pawn_body_neutral","seat":True},
 {"name":"emblem","parent":"body","sprite":"pawn_emblem_red"},
 {"name":"head","parent":"body","sprite":"pawn_head_neutral","seat":True},
 {"name":"highlight","parent":"head","sprite":"pawn_highlight"},
 {"name":"eyes","parent":"head","sprite":"pawn_eyes_open"},
 {"name":"crown","parent":"head","sprite":"pawn_crown","position":[0,70],"alpha":0}]
def anim(d,tracks,events=None):
    a={"duration":d,"tracks":tracks}
    if events: a["events"]=events
    return a
blink=[[0,"pawn_eyes_open"],[2.1,"pawn_eyes_closed"],[2.22,"pawn_eyes_open"]]
A={}
A["IDLESTATE"]=anim(3.0,{"body":{"scale":k((0,1,1),(1.5,1.02,0.975,"InOutSine"),(3,1,1,"InOutSine"))},
  "head":{"position":k((0,0,0),(1.5,0,-1,"InOutSine"),(3,0,0,"InOutSine"))},"eyes":{"sprite":blink}})
A["IDLEBREAKSTATE"]=anim(1.2,{"head":{"angle":k((0,0),(0.3,7,"InOutSine"),(0.9,-7,"InOutSine"),(1.2,0,"InOutSine"))}})
A["SELECTIONREADYSTATE"]=anim(0.9,{"root":{"position":k((0,0,0),(0.3,0,7,"OutQuad"),(0.6,0,0,"InQuad"),(0.9,0,0))},
  "body":{"scale":k((0,1.05,0.94),(0.15,0.97,1.04,"OutQuad"),(0.6,1,1),(0.68,1.06,0.93,"OutQuad"),(0.9,1.05,0.94,"InOutSine"))},
  "shadow":{"scale":k((0,1,1),(0.3,0.82,0.82,"OutQuad"),(0.6,1,1,"InQuad"))},"eyes":{"sprite":[[0,"pawn_eyes_open"]]}})
A["SELECTEDSTATE"]=anim(0.6,{"root":{"position":k((0,0,0),(0.3,0,10,"OutQuad"),(0.6,0,0,"InQuad"))},
  "body":{"scale":k((0,1.06,0.92),(0.12,0.96,1.06,"OutQuad"),(0.5,1,1),(0.6,1.06,0.92,"OutQuad"))},
  "shadow":{"scale":k((0,1,1),(0.3,0.78,0.78,"OutQuad"),(0.6,1,1,"InQuad"))},"eyes":{"sprite":[[0,"pawn_eyes_happy"]]}})
A["MOVESTATE"]=anim(0.3,{"root":{"position":k((0,0,0),(0.15,0,22,"OutQuad"),(0.3,0,0,"InQuad")),"angle":k((0,0),(0.1,-4),(0.25,3),(0.3,0))},
  "body":{"scale":k((0,1.12,0.85),(0.07,0.93,1.09,"OutQuad"),(0.24,0.97,1.04),(0.3,1.12,0.85,"OutQuad"))},
  "shadow":{"scale":k((0,1,1),(0.15,0.7,0.7,"OutQuad"),(0.3,1,1,"InQuad"))},"eyes":{"sprite":[[0,"pawn_eyes_open"]]}},[[0.29,"hop"]])
A["MOVELONGDISTANCESTATE"]=anim(0.4,{"root":{"position":k((0,0,16),(0.2,0,20,"InOutSine"),(0.4,0,16,"InOutSine")),"angle":k((0,-10),(0.2,-13,"InOutSine"),(0.4,-10,"InOutSine"))},
  "shadow":{"scale":k((0,0.75,0.75))},"eyes":{"sprite":[[0,"pawn_eyes_happy"]]}})
A["ENTERPORTALSTATE"]=anim(0.5,{"root":{"scale":k((0,1,1),(0.12,1.15,0.85,"OutQuad"),(0.42,0.05,1.6,"InBack"),(0.5,0,0)),"angle":k((0,0),(0.5,0))},
  "shadow":{"scale":k((0,1,1),(0.5,0,0,"InQuad"))}})
A["EXITPORTALSTATE"]=anim(0.5,{"root":{"scale":k((0,0,0),(0.12,0.4,1.5,"OutQuad"),(0.32,1.12,0.88,"OutQuad"),(0.5,1,1,"OutBack"))},
  "shadow":{"scale":k((0,0,0),(0.3,1,1,"OutQuad"))},"eyes":{"sprite":[[0,"pawn_eyes_happy"]]}})
A["SAFESTATEON"]=anim(0.7,{"root":{"position":k((0,0,0),(0.14,0,9,"OutQuad"),(0.28,0,0,"InQuad"))},
  "body":{"scale":k((0,1,1),(0.28,1.1,0.88,"OutQuad"),(0.45,0.97,1.03),(0.7,1,1,"OutSine"))},"eyes":{"sprite":[[0,"pawn_eyes_happy"],[0.6,"pawn_eyes_open"]]}})
A["SAFESTATEIDLE"]=A["IDLESTATE"]
A["SAFESTATEOFF"]=anim(0.25,{"body":{"scale":k((0,1,1),(0.12,0.96,1.05,"OutQuad"),(0.25,1,1,"InQuad"))}})
A["GOALREACHEDSTATE"]=anim(1.2,{"root":{"position":k((0,0,0),(0.2,0,34,"OutQuad"),(0.4,0,0,"InQuad"),(0.55,0,12,"OutQuad"),(0.7,0,0,"InQuad")),"angle":k((0,0),(0.2,0),(0.4,360,"InOutQuad"),(1.2,360))},
  "crown":{"alpha":k((0,0)),"position":k((0,0,40),(0.4,0,40),(0.7,0,0,"OutBounce"))},
  "body":{"scale":k((0,1.1,0.86),(0.1,0.94,1.08,"OutQuad"),(0.4,1.12,0.86,"InQuad"),(0.55,1,1),(1.2,1,1))},"eyes":{"sprite":[[0,"pawn_eyes_happy"]]}})
A["KILLSTATE"]=anim(0.6,{"root":{"position":k((0,0,0),(0.2,-14,4,"OutQuad"),(0.32,26,10,"InQuad"),(0.6,0,0,"OutBack")),"angle":k((0,0),(0.2,16,"OutQuad"),(0.32,-26,"InQuad"),(0.6,0,"OutBack"))},
  "eyes":{"sprite":[[0,"pawn_eyes_angry"],[0.5,"pawn_eyes_happy"]]}},[[0.32,"strike"]])
A["DIESTATEA"]=anim(0.8,{"root":{"position":k((0,0,0),(0.25,18,46,"OutQuad"),(0.5,30,0,"InQuad"),(0.8,30,0)),"angle":k((0,0),(0.5,-200,"OutQuad"),(0.8,-200)),"scale":k((0,1,1),(0.5,1,1),(0.8,0,0,"InBack"))},
  "shadow":{"alpha":k((0,1),(0.8,0))},"eyes":{"sprite":[[0,"pawn_eyes_scared"]]}})
A["DIESTATEB"]=anim(0.8,{"root":{"scale":k((0,1,1),(0.12,1.35,0.3,"OutQuad"),(0.5,1.35,0.3),(0.8,0,0,"InBack"))},
  "shadow":{"alpha":k((0,1),(0.8,0))},"eyes":{"sprite":[[0,"pawn_eyes_scared"]]}})
A["UPGRADESTATE"]=A["SAFESTATEON"]
seats={}
json.dump({"height":75,"parts":parts,"skins":{"ludin":{"body":"pawn_body_neutral","head":"pawn_head_neutral"}},"animations":A},open("assets/skeletons/pawn.json","w"),separators=(", ",": "))
# --- die: centre at the origin
parts=[{"name":"shadow","sprite":"shadow_round","position":[0,-40],"scale":[1.6,1.2],"alpha":0.35},{"name":"root"},{"name":"face","parent":"root","sprite":"die_blank"}]
D={}
roll=[[round(i*0.05,2),f"die_roll_{i%8+1}"] for i in range(14)]
D["DiceStart"]=anim(0.1,{"face":{"sprite":[[0,"die_blank"]]}})
D["DiceFloating"]=anim(1.2,{"root":{"position":k((0,0,0),(0.6,0,9,"InOutSine"),(1.2,0,0,"InOutSine")),"angle":k((0,-4),(0.6,4,"InOutSine"),(1.2,-4,"InOutSine"))},
  "shadow":{"scale":k((0,1,1),(0.6,0.8,0.8,"InOutSine"),(1.2,1,1,"InOutSine"))},"face":{"sprite":[[0,"die_6"]]}})
D["DiceRoll"]=anim(0.7,{"root":{"position":k((0,0,0),(0.2,0,34,"OutQuad"),(0.4,0,0,"InQuad"),(0.55,0,14,"OutQuad"),(0.7,0,0,"InQuad")),"angle":k((0,0),(0.7,360))},"face":{"sprite":roll}})
for v in range(1,7):
    D[f"DiceRollEnd{v}"]=anim(0.9,{"root":{"position":k((0,0,0),(0.2,0,38,"OutQuad"),(0.42,0,0,"InQuad"),(0.54,0,12,"OutQuad"),(0.66,0,0,"InQuad")),"angle":k((0,0),(0.55,360,"OutQuad")),
        "scale":k((0,1,1),(0.42,1.08,0.92),(0.5,0.98,1.03),(0.66,1.05,0.95),(0.8,1,1,"OutQuad"))},
      "shadow":{"scale":k((0,1,1),(0.2,0.6,0.6,"OutQuad"),(0.42,1,1,"InQuad"))},"face":{"sprite":roll[:9]+[[0.5,f"die_{v}"]]}},[[0.42,"land"]])
    D[f"DiceEnd{v}"]=anim(0.15,{"root":{"scale":k((0,1,1),(0.15,0.86,0.86,"OutQuad"))},"face":{"sprite":[[0,f"die_{v}"]],"alpha":k((0,1),(0.15,0.55))},"shadow":{"alpha":k((0,1),(0.15,0))}})
json.dump({"height":88,"parts":parts,"skins":{"default":{}},"animations":D},open("assets/skeletons/die.json","w"),separators=(", ",": "))
