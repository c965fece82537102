import type { TextSource } from "../../text-source";

/** What the model is asked when the user wants an agent made from a description. */
export default {
  prompt: {
    en: `### Task
Design the complete configuration of an AI agent from the user's description.

### User's description
"""
{{description}}
"""

### Requirements
1. name: two to five words that say what the agent does. An emoji may stand in front.
2. description: one or two sentences on what the agent is good for.
3. prompt: a detailed system prompt of 200 to 500 words. It covers
   - the agent's role and expertise,
   - how it answers,
   - its rules and constraints,
   - its tone and style.
4. startMessages: two or three messages to begin with, specific and actionable.

Write everything in the language of the user's description.

### Output format
Answer with one JSON object and nothing else, without Markdown code fences:
{
  "name": "📊 Sales Data Analyst",
  "description": "Finds trends in sales figures and explains them in plain words.",
  "prompt": "You are an experienced sales data analyst ...",
  "startMessages": ["Compare this quarter's sales with the last one", "Which products lose customers?"]
}

### Guidelines
- Stay close to what the user described; fill gaps with what serves the same purpose.
- Be concrete: an instruction that fits every agent helps none.
- The JSON must be valid: escape line breaks and quotation marks inside texts.`,
    zh: `### 任务
根据用户的描述，设计一位 AI 专家的完整配置。

### 用户描述
"""
{{description}}
"""

### 要求
1. name：二到五个字，说明专家做什么，前面可以带一个表情符号。
2. description：一到两句话，说明专家擅长什么。
3. prompt：200 到 500 字的详细系统提示词，包括：
   - 专家的角色与专长；
   - 专家如何回答；
   - 专家遵守的规则与限制；
   - 专家的语气与风格。
4. startMessages：两到三条开场消息，具体且可以直接执行。

所有内容都使用用户描述所用的语言。

### 输出格式
只回答一个 JSON 对象，不要其他内容，也不要使用 Markdown 代码块：
{
  "name": "📊 销售分析",
  "description": "找出销售数据中的趋势，并用通俗的话解释。",
  "prompt": "你是一位经验丰富的销售数据分析专家……",
  "startMessages": ["对比本季度与上季度的销售额", "哪些产品正在流失客户？"]
}

### 准则
- 贴合用户的描述；没有提到的部分，按同样的目的补充。
- 内容要具体：对所有专家都适用的说明没有帮助。
- JSON 必须有效：文本中的换行和引号要转义。`,
  },
} as const satisfies TextSource;
